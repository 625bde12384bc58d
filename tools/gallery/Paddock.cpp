/*
 * Pictures living entities, dropped items and TNT on the meadow while the engine runs. Spawn makes
 * an entity from its id, LetPass gives it frames to settle or move, and the pictures are taken
 * between those frames. The viewpoints of skins and clips come from the entity's own width and
 * height.
 */
#include "Paddock.h"

#include <algorithm>

#include "core/settings/Globals.h"
#include "engine/Engine.h"
#include "engine/Time.h"
#include "entities/EntityList.h"
#include "entities/LivingEntity.h"
#include "entities/models/ModelBase.h"
#include "entities/things/TntEntity.h"
#include "world/Block.h"
#include "world/items/ItemSet.h"
#include "world/items/ItemStack.h"

namespace {

void LetPass(float seconds) {
  for (const double end = Time::Seconds() + static_cast<double>(seconds); Time::Seconds() < end;) Engine::RunFrame();
}

SceneEntity& Spawn(const std::string& id, Vector3 place) {
  SceneEntity& entity = EntityList::Instance()->Instantiate(id, place);
  // The flag is global and is not set back here, so it also holds for whatever is spawned later.
  if (dynamic_cast<LivingEntity*>(&entity)) Globals::IsMultiplayerMode = true;  // sits still
  return entity;
}

}  // namespace

Sheet DrawSkins(Meadow& meadow, const std::string& id) {
  meadow.Show();
  SceneEntity& first = Spawn(id, {0, kGround, 0});
  const int skins = first.Model().SkinCount();
  Sheet sheet;
  for (int i = 0; i < skins; ++i) {
    first.MetaData = i;
    first.Model().SetSkin(i);
    LetPass(0.3f);
    // Set once more after the frames, so that the picture has this skin even if the entity's own
    // update chose another.
    first.Model().SetSkin(i);
    // A body 0.9 wide and 1.4 high is seen from 4.48 away. The size is read for each skin, after
    // its metadata has been in force for some frames.
    const float size = std::max(first.Width(), first.Height()) * 3.2f;
    const Vector3 middle(0, kGround + first.Height() * 0.5f, 0);
    for (Vector3 way : {Vector3(0.6f, 0.3f, 1), {1, 0.15f, 0}, {-0.7f, 0.5f, -0.8f}, {0, 0.05f, 1}})
      sheet.Add(Eye::Towards(middle + Normalized(way) * size, middle));
  }
  return sheet;
}

Sheet DrawClip(Meadow& meadow, const std::string& id, const std::string& clip) {
  constexpr int kPictures = 12;
  meadow.Show();
  SceneEntity& entity = Spawn(id, {0, kGround, 0});
  LetPass(0.3f);
  const float seconds = entity.Model().Play(clip);
  const float size = std::max(entity.Width(), entity.Height()) * 3.2f;
  const Vector3 middle(0, kGround + entity.Height() * 0.5f, 0);
  Sheet sheet;
  for (int i = 0; i < kPictures; ++i) {
    // Time passes before each picture, so the first is one step in and the twelfth at the end: 2.4
    // seconds give steps of 0.2.
    LetPass(seconds / kPictures);
    sheet.Add(Eye::Towards(middle + Normalized({1, 0.2f, 0.7f}) * size, middle));
  }
  return sheet;
}

Sheet DrawDrops(Meadow& meadow) {
  meadow.Show();
  int count = 0;
  for (const Item* item : ItemSet::All()) {
    const ItemStack stack(*item);
    // Twenty to a row, 0.8 apart: item 45 has column 5 and row 2 and falls at x -3.6, z 1.6.
    Entity::Drop(stack,
                 {static_cast<float>(count % 20) * 0.8f - 7.6f, kGround + 0.5f, static_cast<float>(count / 20) * 0.8f},
                 false)
        ->Motion = Vector3(0);
    ++count;
  }
  LetPass(2);
  return Sheet(Eye::Towards({0, kGround + 5, -6}, {0, kGround, 3.2f}, 50));
}

Sheet DrawTnt(Meadow& meadow) {
  meadow.Show();
  for (int x : {-2, 0, 2, 4}) meadow.Put({x, kFloor, 0}, BlockSet::TNT_ID);
  Entity::LightTnt({4, kFloor, 0}, TntEntity::DefaultExplosionTicks);
  Sheet sheet;
  LetPass(3.4f);
  for (int i = 0; i < 16; ++i) {
    // Rebuilt each time, as blocks may have gone since the last picture.
    meadow.Show();
    sheet.Add(Eye::Towards({0, kGround + 5, -12}, {0, kGround, 0}, 40));
    LetPass(0.16f);
  }
  return sheet;
}
