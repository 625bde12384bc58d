/*
 * Dresses one person in skins and armor and looks at what its renderers then show. The fixture
 * makes the person in a Meadow, and Shown counts its active parts of one kind, so that a piece
 * which was swapped for another is not counted.
 */
#include "entities/models/PersonModel.h"

#include "engine/drawing/MeshRenderer.h"
#include "entities/models/ArmorModel.h"
#include "skins/SkinHelper.h"
#include "support/Meadow.h"
#include "world/items/ItemStack.h"

namespace {

class PersonModelTest : public testing::Test {
 protected:
  template <typename Kind>
  int Shown() {
    // A hidden part is still found among the children, so only the active ones are counted.
    const std::vector<Kind*> all = person.Object().FindAllInChildren<Kind>();
    return static_cast<int>(std::count_if(all.begin(), all.end(), [](Kind* each) { return each->IsActive(); }));
  }

  Meadow meadow;
  PersonModel& person = PersonModel::Make(SceneObject::Create("Avatar"));
};

TEST_F(PersonModelTest, ShowsTheCellOfItsSkinAndNoOther) {
  PersonModel::Make(SceneObject::Create("Other")).Wear(2);
  person.Wear(3 * 256 + 24 + 5);
  const Material& material = *person.SkinRenderer().Materials().front();
  EXPECT_EQ(material.texture, SkinHelper::GetSkinPack(3 * 256).Atlas());
  for (Vector2 uv : person.SkinRenderer().SharedMesh()->Content().uv) {
    const Vector2 pixel = (uv * material.scale + material.offset) * 512.0f;
    // Clamping leaves a pixel as it is only inside the cell, which here reaches from 128 to 256
    // across and from 384 to 448 in height.
    EXPECT_EQ(pixel, glm::clamp(pixel, Vector2(128, 384), Vector2(256, 448)));
  }
  EXPECT_NEAR(person.SkinRenderer().Bounds().max.y, PersonModel::kHeight, 1e-4f);
}

TEST_F(PersonModelTest, AHelmetAndABlockTakeEachOthersPlace) {
  person.WearArmor(ArmorType::Boots, ArmorMaterialType::Gold);
  person.WearArmor(ArmorType::Helmet, ArmorMaterialType::Iron);
  EXPECT_EQ(std::pair(Shown<ArmorModel>(), Shown<MeshRenderer>()), std::pair(2, 0));
  person.WearArmor(ItemStack(86));
  // The block takes the helmet's place and the boots stay, which leaves one piece of armor and one
  // block.
  EXPECT_EQ(std::pair(Shown<ArmorModel>(), Shown<MeshRenderer>()), std::pair(1, 1));
  person.WearArmor(ArmorType::Helmet, ArmorMaterialType::Diamond);
  EXPECT_EQ(std::pair(Shown<ArmorModel>(), Shown<MeshRenderer>()), std::pair(2, 0));

  EXPECT_THROW(person.WearArmor(ArmorType::Leggins, ArmorMaterialType::Chain), ArgumentOutOfRangeError);
  // The refused piece must not have taken off the boots or the helmet.
  EXPECT_EQ(Shown<ArmorModel>(), 2);
}

}  // namespace
