// The painted people of assets/paint/skins and their names in assets/texts.

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "core/text/LanguageWrapper.h"
#include "engine/drawing/Texture.h"
#include "skins/SkinHelper.h"
#include "skins/SkinPackSet.h"

namespace {

// What the body shows of a cell, from its upper left: the lids and the sides of head, leg, trunk and arm.
struct Area {
  // Counted in texels from the cell's upper left corner, with top growing downwards.
  int left, top, width, height;
};
// Together 4736 texels; the areas do not overlap, so none is counted twice.
constexpr Area kWorn[] = {{16, 0, 32, 16}, {0, 16, 64, 16}, {8, 32, 16, 8},
                          {40, 32, 32, 8}, {88, 32, 16, 8}, {0, 40, 112, 24}};

// The texels come in the fixed order of kWorn, so the same position in two results means the same
// spot on the body.
std::vector<Color> WornTexels(const Texture& atlas, const Skin& skin) {
  const glm::ivec2 corner = SkinHelper::GetSkinVector(skin.Index, atlas.Width(), atlas.Height(), Skin::kHeight);
  std::vector<Color> texels;
  for (const Area& area : kWorn) {
    for (int y = area.top; y < area.top + area.height; ++y) {
      // Atlas rows count upwards while areas count downwards, so row 0 of an area is read from the
      // top row of the cell.
      for (int x = area.left; x < area.left + area.width; ++x)
        texels.push_back(atlas.Pixel(corner.x + x, corner.y + Skin::kHeight - 1 - y));
    }
  }
  return texels;
}

// Both lists must be equally long. Up to a quarter may differ, so with 4736 texels the 1185th
// difference settles it.
bool AreAlike(const std::vector<Color>& one, const std::vector<Color>& other) {
  size_t differing = 0;
  for (size_t i = 0; i < one.size(); ++i) {
    if (one[i] != other[i] && ++differing > one.size() / 4) return false;
  }
  return true;
}

// Takes a copy because the spaces are removed for the key: "Cat Girl" is looked up as
// "SKIN_CatGirl". The limit of 16 counts bytes, so an accented letter weighs more.
std::string NameOf(std::string id) {
  std::erase(id, ' ');
  std::string name;
  EXPECT_TRUE(LanguageWrapper::TryGet(name, "SKIN_" + id)) << id << " has no name";
  EXPECT_LE(name.size(), 16u) << name << " is too long for a tile";
  return name;
}

TEST(People, EverybodyHasANameAndAWholePictureOfTheirOwn) {
  LanguageWrapper::SwitchLanguage("en");
  SkinPackSet catalogue;
  std::set<std::string> packNames;
  std::vector<std::pair<std::string, std::vector<Color>>> seen;
  for (const SkinPack& pack : catalogue.AllSkinPacks()) {
    EXPECT_TRUE(packNames.insert(NameOf(pack.Id)).second) << pack.Id;
    // Begun anew for each pack, so two packs may share a skin name, while pictures are compared
    // across all packs.
    std::set<std::string> names;
    for (const Skin& skin : pack.Skins) {
      EXPECT_TRUE(names.insert(NameOf(skin.Id)).second) << skin.Id << " is called like another of " << pack.Id;

      std::vector<Color> texels = WornTexels(*pack.Atlas(), skin);
      EXPECT_TRUE(std::all_of(texels.begin(), texels.end(), [](Color texel) { return texel.a == 255; }))
          << skin.Id << " has holes";
      // Each skin is compared before it joins the list, so it never meets itself and each pair is
      // checked once.
      for (const auto& [id, other] : seen) EXPECT_FALSE(AreAlike(texels, other)) << skin.Id << " looks like " << id;
      seen.emplace_back(skin.Id, std::move(texels));
    }
  }
  // Adding or removing a skin means changing this number.
  EXPECT_EQ(seen.size(), 298u);
}

}  // namespace
