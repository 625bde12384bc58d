/*
 * Takes pictures of one person who is reused throughout: first in several skins while walking and
 * digging, then idle in four outfits from two sides. Whatever is worn stays on until something
 * replaces it.
 */
#include "People.h"

#include "engine/Engine.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/scene/SceneObject.h"
#include "entities/models/PersonModel.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemStack.h"

Sheet DrawPeople(Meadow& meadow) {
  using enum ArmorMaterialType;
  using namespace BlockSet;
  meadow.Show();
  SceneObject& place = SceneObject::Create("Person");
  place.SetPosition({0, kGround, 0});
  PersonModel& person = PersonModel::Make(place);

  Sheet sheet;
  // Frames run before the picture, so that a change of clothes or pose has taken effect.
  const auto draw = [&](int frames, Vector3 way = {0.7f, 0.2f, 1}) {
    while (frames-- > 0) Engine::RunFrame();
    const Vector3 middle(0, kGround + 0.95f, 0);
    sheet.Add(Eye::Towards(middle + Normalized(way) * 4.4f, middle));
  };

  int skin = 0;
  for (std::string_view clip : {PersonModel::Walk, PersonModel::Dig}) {
    person.Clips().Play(clip);
    for (int i = 0; i < 4; ++i) {
      // The count goes on from one clip to the next: 2 to 8 while walking, 10 to 16 while digging.
      person.Wear(skin += 2);
      draw(6);
    }
  }

  person.Clips().Play(PersonModel::Idle);
  const std::pair<ArmorMaterialType, uint8_t> outfits[] = {
      {ArmorMaterialType::Leather, DIRT_ID}, {Iron, IRON_SWORD_ID}, {Gold, GOLD_AXE_ID}, {Diamond, DIAMOND_PICK_ID}};
  for (Vector3 way : {Vector3(0.5f, 0.2f, 1), Vector3(1, 0.2f, -0.3f)}) {
    for (const auto& [material, id] : outfits) {
      for (int type = 0; type < 4; ++type) person.WearArmor(static_cast<ArmorType>(type), material);
      // The pumpkin is worn only in the front view; the next outfit sets all four armour types
      // again.
      if (material == Gold && way.z > 0) person.WearArmor(ItemStack(PUMPKIN_ID));
      const ItemStack stack(id);
      person.SetItem(&stack);
      draw(15, way);
    }
  }
  return sheet;
}
