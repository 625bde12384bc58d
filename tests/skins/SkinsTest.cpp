/*
 * Checks the skin catalogue, the arithmetic that finds a skin in its atlas, and the reader of
 * export settings. Skins are addressed by a packed number that SkinHelper turns into a pack and a
 * skin, and then into a cell of the pack's picture.
 */
#include <gmock/gmock.h>

#include <set>

#include "core/settings/OptionsStorage.h"
#include "engine/drawing/Texture.h"
#include "skins/SkinExportSettings.h"
#include "skins/SkinHelper.h"
#include "skins/SkinPackSet.h"

namespace {

TEST(SkinPackSet, EverySkinHasAnIdOfItsOwnAndAFace) {
  SkinPackSet skins;
  // Packs and skins share one set, so a skin named like a pack would also lower the final count.
  std::set<std::string> ids;
  for (const SkinPack& pack : skins.AllSkinPacks()) {
    ids.insert(pack.Id);
    const Texture& atlas = *pack.Atlas();
    ASSERT_EQ(atlas.Width(), 512) << pack.Id;
    ASSERT_EQ(atlas.Height(), 512) << pack.Id;
    for (const Skin& skin : pack.Skins) {
      ids.insert(skin.Id);
      EXPECT_EQ(skin.IsUnlocked, pack.Id == "default") << skin.Id;
      // The area is given as fractions of the atlas; times 512 it is in texels, and 8 more steps
      // inside the face.
      const Rectangle face = SkinHelper::GetFaceArea(skin.Index);
      EXPECT_EQ(atlas.Pixel(int(face.x * 512) + 8, int(face.y * 512) + 8).a, 255) << skin.Id;
    }
  }
  EXPECT_EQ(ids.size(), 13 + 298);
  EXPECT_EQ(skins.DefaultSkinPack().GetSkinIndx("queen"), 23);
  // The lookup respects case and answers -1 for an unknown id.
  EXPECT_EQ(skins.DefaultSkinPack().GetSkinIndx("Queen"), -1);
}

TEST(SkinPack, WithoutAPictureItShowsTheDefaultPacks) {
  EXPECT_TRUE(SkinPack("unpainted", {}).Atlas()->Pixels() == SkinPackSet().DefaultSkinPack().Atlas()->Pixels());
}

TEST(SkinHelper, AnyNumberNamesASkin) {
  const std::pair<int, const char*> cases[] = {{0, "red"},         {773, "Cat Girl"}, {0x0D05, "eagleeye"},
                                               {0x0A1E, "Iguana"}, {0x0B10, "Clown"}, {-1, "jennifer"}};
  for (const auto& [packed, id] : cases) EXPECT_EQ(SkinHelper::GetSkin(packed).Id, id);

  // The part above the low byte is 13, one past the last of 13 packs, and the pack expected is the
  // first.
  OptionsStorage::Skin.Hold(0x0D05);
  EXPECT_EQ(SkinHelper::GetCurrentSkinPackIndx(), 0);
  // The stored choice is global, so it goes back to 0 for later tests.
  OptionsStorage::Skin.Hold(0);
}

TEST(SkinHelper, CellsCountFromTheUpperLeft) {
  // Cell 5 stands in the second column and second row. The offset names its upper edge, 448 / 512
  // = 0.875, while the vector names its lower edge, 512 - 2 * 64 = 384.
  EXPECT_EQ(SkinHelper::GetSkinOffset(5), Vector2(0.25f, 0.875f));
  EXPECT_EQ(SkinHelper::GetSkinVector(5, 512, 512, 64), Vector2(128, 384));
}

TEST(SkinExportSettings, ReadsPointsWhereverTheyStand) {
  // Empty pieces between commas and spaces are skipped, so "1,,2" is (1, 2), and an empty shift is
  // zero. Points count at any depth, and flags ignore case.
  const auto settings = ParseSkinExportSettings(R"(<any width="64" height="32" scale="0.5">
      <point start="1,,2" end="3, 4" shift="-5,6" iscopy="TRUE" ismirror="true"/>
      <group><point shift="" isclear="True" iscopy="false"/></group></any>)");
  ASSERT_TRUE(settings);
  EXPECT_EQ(std::tie(settings->Width, settings->Height, settings->Scale), std::tuple(64, 32, 0.5f));
  using testing::FieldsAre;
  EXPECT_THAT(settings->Items,
              testing::ElementsAre(FieldsAre(Vector2(1, 2), Vector2(3, 4), Vector2(-5, 6), false, true, true),
                                   FieldsAre(Vector2(0), Vector2(0), Vector2(0), true, false, false)));
}

// Covers broken XML, a missing or misspelt scale, a point with one number and a flag that is
// neither true nor false.
TEST(SkinExportSettings, AnyFaultVoidsThem) {
  for (const char* text : {"", "<a", R"(<a width="1" height="1"/>)", R"(<a width="1" height="1" scale="0,5"/>)",
                           R"(<a width="1" height="1" scale="1"><point start="1"/></a>)",
                           R"(<a width="1" height="1" scale="1"><point iscopy="yes"/></a>)"}) {
    EXPECT_FALSE(ParseSkinExportSettings(text)) << text;
  }
}

}  // namespace
