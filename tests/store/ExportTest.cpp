// A skin on its way into the gallery.
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"
#include "skins/ExportSkin.h"
#include "skins/SkinHelper.h"
#include "store/GalleryService.h"
#include "support/Shop.h"

namespace {

class Export : public Shop {
 protected:
  static bool IsExported() {
    auto& exporter = SceneObject::Create("Window").Add<ExportSkin>(GalleryService::SaveFileToGallery);
    std::optional<bool> result;
    Subscription hearing = exporter.ExportFinished.Subscribe([&](bool isExported) { result = isExported; });
    exporter.Start(exporter.Export());
    EXPECT_TRUE(RunUntil([&] { return result.has_value(); }));
    return result.value_or(false);
  }
};

TEST_F(Export, WritesTheCellOfTheWornSkin) {
  SkinHelper::SaveSkin(200, 5);  // of a pack that is not there
  phone.gallery->refusals = 2;
  ASSERT_TRUE(IsExported());
  const auto file = Folders::Pictures() / (Pack("default").Skins[5].DisplayName() + ".png");
  EXPECT_EQ(phone.gallery->scans, std::vector(3, file));

  const auto picture = Texture::FromPicture(Folders::ReadFile(file));
  ASSERT_EQ(picture->Width(), 128);
  ASSERT_EQ(picture->Height(), 64);
  for (int i = 0; i < 128 * 64; ++i) {
    Color expected = Pack("default").Atlas()->Pixel(128 + i % 128, 384 + i / 128);
    expected.a = 255;
    ASSERT_EQ(picture->Pixel(i % 128, i / 128), expected) << i;
  }
}

TEST_F(Export, TheNameCannotLeaveTheFolder) {
  Pack("default").Skins[0].Name = "../../out";
  ASSERT_TRUE(IsExported());
  EXPECT_TRUE(exists(Folders::Pictures() / ".._.._out.png"));
  SkinPackSet::Instance().Reset();
}

TEST_F(Export, AFailureIsToldAndReachesNoGallery) {
  create_directories(Folders::Pictures() / (Pack("default").Skins[0].DisplayName() + ".png") / "in the way");
  EXPECT_FALSE(IsExported());
  EXPECT_THAT(phone.gallery->scans, testing::IsEmpty());
}

}  // namespace
