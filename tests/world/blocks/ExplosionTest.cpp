/*
 * Sets off explosions in a small world and checks what becomes of blocks, containers, charges and
 * entities. The centre is given in scene space, so x -5 is map column 5. Playground collects what
 * falls and which charges are lit, and Crowd puts dummies into a chunk for the blast to find.
 * Chance plays a part, so tests either fix the seed or accept a range.
 */
#include "world/blocks/Explosion.h"

#include <gtest/gtest.h>

#include "engine/Random.h"
#include "support/Playground.h"

using namespace BlockSet;

namespace {

// Entities in the chunk round (0, 0), as long as the test runs.
class Crowd {
 public:
  // Only pointers are kept, so the dummies have to outlive the crowd. Declared after them, it is
  // destroyed first and takes them out of the chunk while they still exist.
  Crowd(Playground& ground, std::vector<Dummy*> dummies) : _chunk(ground.map.GetChunk({0, 0})), _dummies(dummies) {
    for (Dummy* dummy : _dummies) _chunk->AddEntity(*dummy);
  }
  ~Crowd() {
    for (Dummy* dummy : _dummies) _chunk->RemoveEntity(*dummy);
  }

 private:
  ChunkPtr _chunk;
  std::vector<Dummy*> _dummies;
};

}  // namespace

TEST(Explosion, TearsAHoleAndKeepsTheWorldWhole) {
  Random::SetSeed(1);
  Playground ground;
  ground.Put({5, 60, 5}, OBSIDIAN_ID);
  Explosion::DoExplosion(ground.map, {-5, 62, 5}, 3);
  EXPECT_EQ(ground.At({5, 62, 5}), "0:0");
  EXPECT_EQ(ground.At({5, 63, 5}), "0:0");
  EXPECT_EQ(ground.At({5, 60, 5}), "49:0");
  // Seven cells from the centre, beyond what a blast of 3 reaches.
  EXPECT_EQ(ground.At({12, 62, 5}), "1:0");
  EXPECT_GT(ground.drops[COBBLE_ID], 0);
  ground.world.Recount();
}

TEST(Explosion, LightsChargesOneAfterAnother) {
  Playground ground;
  for (int x : {4, 5, 6}) ground.Put({x, 64, 5}, TNT_ID);
  Explosion::DoExplosion(ground.map, {-5, 65, 5}, 3);
  EXPECT_EQ(ground.charges.size(), 3u);
  for (auto [block, ticks] : ground.charges) {
    EXPECT_EQ(ground.At(block), "0:0");
    // Each fuse gets its own length between 10 and 29 ticks, so the charges don't all go off
    // together.
    EXPECT_TRUE(ticks >= 10 && ticks <= 29) << ticks;
  }
  EXPECT_EQ(ground.drops[TNT_ID], 0);
}

TEST(Explosion, EmptiesContainersForGood) {
  Random::SetSeed(1);
  int fallen = 0;
  for (int i = 0; i < 40; ++i) {
    Playground ground;
    ground.Put({5, 64, 5}, CHEST_ID);
    ChunkPtr chunk = ground.map.GetChunk({0, 0});
    SharedTileEntity chest = chunk->GetChunkBlockTileEntity({5, 64, 5});
    // Each slot gets its own stack of one coal, so the coal that falls tells how many slots
    // dropped theirs.
    for (SharedStack& slot : chest->Inventory()->Contents()) slot = std::make_shared<ItemStack>(Coal);
    Explosion::DoExplosion(ground.map, {-5, 65, 5}, 3);
    EXPECT_EQ(chunk->GetChunkBlockTileEntity({5, 64, 5}), nullptr);
    EXPECT_EQ(chest->Inventory()->GetItem(0), nullptr);
    fallen += ground.drops[Coal];
  }
  // 27 slots in 40 chests make 1080 coals, of which about 184 should fall. The margin of 40
  // accepts sums from 144 to 223.
  EXPECT_NEAR(fallen, 0.17 * 27 * 40, 40);  // 17 in a hundred
}

TEST(Explosion, LeavesWhatIsNotLoadedAlone) {
  Playground ground;
  Explosion::DoExplosion(ground.map, {-31, 62, 5}, 3);  // at the edge of the window
  // A blast over the edge must not bring chunks into being there: the window keeps its 9 and none
  // is a makeshift one.
  for (const ChunkPtr& chunk : ground.map.Chunks()) EXPECT_FALSE(chunk->IsMakeshift());
  EXPECT_EQ(ground.map.Chunks().size(), 9u);
}

TEST(Explosion, OnlyBreaksInCreativeGames) {
  Globals::GameType = GameType::Creative;
  {
    Playground ground;
    ground.Put({5, 64, 5}, TNT_ID);
    Explosion::DoExplosion(ground.map, {-5, 65, 5}, 3);
    EXPECT_EQ(ground.At({5, 64, 5}), "0:0");
    // The charge is broken like any other block, neither lit nor dropped.
    EXPECT_TRUE(ground.charges.empty());
    EXPECT_TRUE(ground.drops.empty());
  }
  Globals::GameType = GameType::Survival;
}

TEST(Explosion, HurtsEachOnceByDistanceAndCover) {
  Playground ground;
  Vector3 center(-5, 70, 5);
  // A blast of 3 hurts up to twice that far: at 5.9 the damage is still 1, at 6.5 there is none.
  Dummy near(EntityType::Player, center + Vector3(1, 0, 0)), far(EntityType::Living, center + Vector3(0, 0, 5.9f));
  Dummy behindWall(EntityType::Living, center - Vector3(3, 0, 0)),
      outside(EntityType::Living, center + Vector3(0, 6.5f, 0));
  Dummy item(EntityType::DroppableItem, center + Vector3(0, 1, 0));
  // The wall stands in map column 7, between the centre in column 5 and the dummy in column 8.
  // Obsidian withstands the blast, so the cover lasts.
  for (int y = 69; y < 73; ++y)
    for (int z = 3; z < 8; ++z) ground.Put({7, y, z}, OBSIDIAN_ID);
  Crowd crowd(ground, {&near, &far, &behindWall, &outside, &item});

  Explosion::DoExplosion(ground.map, center, 3);
  // Asserted, because the next line reads the first entry. It also shows that several rays hitting
  // one entity add up to a single blow.
  ASSERT_EQ(near.damages.size(), 1u);
  EXPECT_GT(near.damages[0], 20);
  EXPECT_EQ(far.damages, std::vector<int>{1});
  EXPECT_EQ(behindWall.damages, std::vector<int>{1});
  EXPECT_TRUE(outside.damages.empty());
  EXPECT_EQ(item.damages.size(), 1u);
  EXPECT_NEAR(glm::length(behindWall.Motion), 1, 1e-5);  // pushed all the same
}
