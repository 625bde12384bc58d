/*
 * Lets dropped items and lit TNT live through real frames before taking their pictures. LetPass
 * drives the engine until enough time has gone by.
 */
#include "MovingThings.h"

#include "engine/Engine.h"
#include "engine/Time.h"
#include "entities/things/TntEntity.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemSet.h"
#include "world/items/ItemStack.h"

void LetPass(float seconds) {
  // Only whole frames run, so it may pass the end slightly; zero seconds run none.
  for (const double end = Time::Seconds() + static_cast<double>(seconds); Time::Seconds() < end;) Engine::RunFrame();
}

Sheet DrawDrops(Meadow& meadow) {
  meadow.Show();
  int count = 0;
  for (const Item* item : ItemSet::All()) {
    const ItemStack stack(*item);
    const Vector2 place = Vector2(count % 20, count / 20) * 0.8f;
    // Without motion each item falls straight down and keeps its place in the grid.
    Entity::Drop(stack, {place.x - 7.6f, kGround + 0.5f, place.y}, false)->Motion = Vector3(0);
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
    // The meshes do not follow the map by themselves, so the land is rebuilt for each picture.
    meadow.Show();
    sheet.Add(Eye::Towards({0, kGround + 5, -12}, {0, kGround, 0}, 40));
    LetPass(0.16f);
  }
  return sheet;
}
