// Arrows, eggs and spawners: what they hit, and what comes of it.
#include "entities/things/ThrowableEntity.h"

#include "engine/Random.h"
#include "support/Meadow.h"
#include "world/items/ItemSet.h"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

// The thrower looks along z from 1.6 above its feet, straight at the target four cells away.
constexpr Vector3 kFeet{0, kGround, 2}, kEye{0, kGround + 1.6f, 2};
constexpr Ray kAhead{kEye, {0, 0, 1}};

class Thrown : public testing::Test {
 protected:
  // Two cells ahead of what stands at kFeet + 4.
  void BuildWall() {
    for (int y = 64; y < 67; ++y) meadow.Put({0, y, 4}, BlockSet::STONE_ID);
  }
  void Land() {
    // One frame must come first, or a part of the ticks would pass without the thrown thing.
    meadow.Frame();  // hears the clock from the next frame on
    meadow.Tick(20);
  }

  Meadow meadow;
  Walker& thrower = meadow.Add<Walker>(kFeet);
  Walker& target = meadow.Add<Walker>(kFeet + Vector3(0, 0, 4));
};

TEST_F(Thrown, AnArrowHurtsTheFirstOnItsWayAsHardAsTheBowWasDrawn) {
  // Damage at full draw is partly chance. The seed makes the 30 shots below the same in each run,
  // so that both 9 and 10 turn up.
  Random::SetSeed(1);
  // Stands two cells behind the target, where an arrow that flew through the first body would hit
  // it.
  Walker& hidden = meadow.Add<Walker>(kFeet + Vector3(0, 0, 6));
  Entity::Shoot(thrower, kAhead, 0.9f);
  Land();
  EXPECT_THAT(target.damages, ElementsAre(6));

  target.damages.clear();
  for (int i = 0; i < 30; ++i) {
    Entity::Shoot(thrower, kAhead, 1);
    Land();
  }
  EXPECT_THAT(target.damages, SizeIs(30));
  EXPECT_THAT(target.damages, Each(testing::AnyOf(9, 10)));
  EXPECT_THAT(target.damages, testing::AllOf(Contains(9), Contains(10)));
  EXPECT_THAT(thrower.damages, IsEmpty());
  EXPECT_THAT(hidden.damages, IsEmpty());
  // Only the three walkers are left, so arrows that have hit are gone.
  EXPECT_THAT(meadow.In({0, 0}), Each("Walker"));
}

TEST_F(Thrown, AWallStopsAnArrow) {
  BuildWall();
  Entity::Shoot(thrower, kAhead, 1);
  Land();
  EXPECT_THAT(target.damages, IsEmpty());
  EXPECT_THAT(meadow.In({0, 0}), Not(Contains("Arrow")));
}

TEST_F(Thrown, WhatFallsBackHitsItsThrower) {
  Entity::Shoot(thrower, {kEye, {0, 1, 0}}, 0.1f);
  meadow.Frame();
  meadow.Tick(10);
  // The arrow starts at the thrower's own eye and must not hit it on the way up.
  EXPECT_THAT(thrower.damages, IsEmpty());
  meadow.Tick(60);
  EXPECT_THAT(thrower.damages, ElementsAre(6));
}

TEST_F(Thrown, AnEggOnlyStartles) {
  for (int i = 0; i < 30; ++i) {  // some of them would hatch
    Entity::Throw(thrower, kAhead, ItemSet::Get(BlockSet::Egg));
    Land();
  }
  EXPECT_THAT(target.damages, SizeIs(30));
  // A hit of 0 is still noted as a hit, which is why there are 30 of them.
  EXPECT_THAT(target.damages, Each(0));
  EXPECT_THAT(meadow.In({0, 0}), Not(Contains("Egg")));
}

TEST_F(Thrown, ASpawnerMakesASheepBeforeTheWall) {
  Globals::GameType = GameType::Creative;
  BuildWall();
  Entity::Throw(thrower, kAhead, ItemSet::Get(BlockSet::MobSpawnerId));
  meadow.Frame();
  meadow.Tick(4);
  const auto entities = meadow.map().GetChunk({0, 0})->Entities();
  ASSERT_THAT(meadow.In({0, 0}), ElementsAre("Walker", "Walker", "Sheep"));
  // The wall is at 4, so the sheep belongs in the last free cell before it.
  EXPECT_EQ(Vector3i::Scene2MapPosition(entities->back()->Position()).z, 3);
}

TEST_F(Thrown, ASpawnerPutsNoSheepIntoABlock) {
  struct Case {
    int ledge, target;  // at the feet of the thrower, and before it
    Vector3 eye;
    Vector3i sheep;
  };
  // The fence keeps the sheep out, so it stands in the free cell before it at 3. In the second
  // case that cell is stone, and the sheep goes into the cell of the torch at 4 instead.
  const Case cases[] = {{BlockSet::AIR_ID, BlockSet::FenceId, kEye, {0, 64, 3}},
                        {BlockSet::STONE_ID, BlockSet::TORCH_ID, kEye + Vector3(0.1f, 1, 1.3f), {0, 64, 4}}};
  for (const Case& test : cases) {
    meadow.Put({0, 64, 3}, test.ledge);
    // Three cells wide, so that a throw a little to the side, as in the second case, still meets
    // the row.
    for (int x = -1; x <= 1; ++x) meadow.Put({x, 64, 4}, test.target, 5);
    const Vector3 aim = Vector3(0, 63.9f, 4) - test.eye;
    Entity::Throw(thrower, {test.eye, glm::normalize(aim)}, ItemSet::Get(BlockSet::MobSpawnerId));
    Land();
    auto& sheep = SceneEntity::Of(*meadow.map().GetChunk({0, 0})->Entities()->back());
    ASSERT_EQ(sheep.Id(), "Sheep");
    EXPECT_EQ(sheep.Position3i(), test.sheep);
    // The sheep must go before the next case, which expects its own to be the last entity of the
    // chunk.
    sheep.Dispose();
  }
}

TEST_F(Thrown, EggsFlyOnWhenTheirChunkComesBackAndArrowsAreGone) {
  Entity::Throw(thrower, {kEye, {0, 1, 0}}, ItemSet::Get(BlockSet::Egg));
  Entity::Shoot(thrower, {kEye, {0, 1, 0}}, 1);
  meadow.Frame();
  meadow.Tick(2);
  // Both are still on their way up when the chunk is taken off the map, and this pointer keeps it
  // for the return.
  ChunkPtr chunk = meadow.map().GetChunk({0, 0});
  meadow.map().Clear();
  meadow.Tick(2);
  meadow.map().SetChunk(chunk);
  meadow.Frame();
  for (int y = 0; y < 8; ++y) chunk->GetChunklet(y).Enable();
  // The egg comes back from the record of the chunk and the arrow does not.
  ASSERT_THAT(meadow.In({0, 0}), ElementsAre("Egg"));
  const Entity& egg = *chunk->Entities()->front();
  const float height = egg.Position().y;
  meadow.Tick(3);
  // It climbs by more than a block in three ticks, so its speed was kept along with its place.
  EXPECT_GT(egg.Position().y, height + 1);
}

}  // namespace
