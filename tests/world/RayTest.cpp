/*
 * Casts rays through a small world and checks the side, cell and distance they report. Each test
 * puts blocks down with Place, shoots with Cast and compares the hit, or the lack of one, with
 * numbers worked out by hand. The last test scatters blocks at random and compares the walk along
 * the ray with a plain search of the cells around it. Positions of blocks are map cells while rays
 * run in scene space, where x is mirrored, so Map2ScenePosition stands between the two.
 */
#include <gtest/gtest.h>

#include "core/maths/Randomizer.h"
#include "support/World.h"
#include "world/RayBoxCollision.h"

namespace {

class Rays : public testing::Test {
 protected:
  // The direction may have any length, because it is normalized here, so the reach and the
  // distance of a hit are in cells.
  std::optional<RayBoxCollision::Hit> Cast(Vector3 from, Vector3 direction, float reach = 6) {
    return RayBoxCollision::Cast(world.map, {from, Normalized(direction)}, reach);
  }
  void Place(int id, Vector3i position, int data = 0) {
    world.map.SetBlockAndRecompute(Cell(id, data), position, Announce::No);
  }
  World world;
};

TEST_F(Rays, TellTheSideAndTheCellBeforeIt) {
  Vector3i block(3, 70, 5);
  Place(BlockSet::STONE_ID, block);
  Vector3 middle = Vector3i::Map2ScenePosition(block);
  for (int i = 0; i < 6; ++i) {
    Vector3i way = Vector3i::Directions[static_cast<size_t>(i)];
    // The way is converted too, since scene x runs against map x. The ray starts three cells from
    // the middle and the face is half a cell from it, which gives the 2.5 below.
    Vector3 from = middle + Vector3i::Map2ScenePosition(way) * 3.0f;
    auto hit = Cast(from, middle - from);
    ASSERT_TRUE(hit) << i;
    EXPECT_EQ(hit->block, block);
    EXPECT_EQ(hit->side, static_cast<CardinalDirections>(i));
    EXPECT_EQ(hit->InFront(), block + way);
    EXPECT_NEAR(hit->distance, 2.5f, 1e-5f);
  }
}

TEST_F(Rays, HitTheRealBoxAndPassOverIt) {
  Place(BlockSet::SLAB_ID, {0, 70, 3});
  // Row 70 spans 69.5 to 70.5 and the slab fills its lower half, so both rays cross the same cell
  // but only the one at 69.9 meets the box.
  EXPECT_TRUE(Cast({0, 69.9f, 0}, {0, 0, 1}));
  EXPECT_FALSE(Cast({0, 70.1f, 0}, {0, 0, 1}));
  EXPECT_FALSE(Cast({0, 69.9f, 0}, {0, 0, 1}, 2.5f));  // right at its reach
  // The near face lies at z = 3 - 0.5 = 2.5. A hit has to be nearer than the reach, so 2.5 misses
  // and 2.6 hits.
  EXPECT_TRUE(Cast({0, 69.9f, 0}, {0, 0, 1}, 2.6f));
  EXPECT_TRUE(RayBoxCollision::IsBlocked(world.map, {0, 69.9f, 0}, {0, 69.9f, 6}));
  EXPECT_FALSE(RayBoxCollision::IsBlocked(world.map, {0, 69.9f, 0}, {0, 69.9f, 2}));
}

TEST_F(Rays, GoThroughWaterAndUnloadedPlaces) {
  for (int y = 64; y < 68; ++y) Place(BlockSet::STILL_WATER_ID, {0, y, 0});
  auto hit = Cast({0, 68, 0}, {0, -1, 0});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->block, Vector3i(0, 63, 0));
  EXPECT_FALSE(Cast({-40, 70, 0}, {0, -1, 0}, 100));
  EXPECT_FALSE(Cast({0, 200, 0}, {0, 1, 0}, 100));
}

// Flowers reach a little below their own cell.
TEST_F(Rays, HitPlantsFromTheCellBelow) {
  Place(BlockSet::FLOWER_ID, {0, 70, 2});
  // The ray climbs 0.01 for each cell, so at z = 2 it is at 69.49, still in row 69, while the
  // flower belongs to row 70.
  auto hit = Cast({0, 69.47f, 0}, {0, 0.01f, 1});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->block, Vector3i(0, 70, 2));
}

TEST_F(Rays, StartInsideABlock) {
  auto hit = Cast({0, 60, 0}, {0, 1, 0});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->distance, 0);
  EXPECT_EQ(hit->block, Vector3i(0, 60, 0));
  // Without a direction only the starting point counts: solid at 60, air at 70.
  EXPECT_TRUE(Cast({0, 60, 0}, {0, 0, 0}));
  EXPECT_FALSE(Cast({0, 70, 0}, {0, 0, 0}));
}

// Walking the cells along the ray must find what testing every cell round it finds.
TEST_F(Rays, FindWhatATestOfAllCellsFinds) {
  // A fixed seed makes a failure come back with the same blocks and rays.
  Randomizer random(3);
  const int ids[] = {BlockSet::STONE_ID, BlockSet::SLAB_ID, BlockSet::TORCH_ID, BlockSet::FLOWER_ID, BlockSet::FenceId};
  for (int i = 0; i < 300; ++i)
    Place(ids[random.Next(5)], {random.Next(-8, 8), random.Next(70, 86), random.Next(-8, 8)});
  for (int i = 0; i < 2000; ++i) {
    auto between = [&](float a, float b) { return a + (b - a) * random.NextFloat(); };
    Ray ray{Vector3(between(-4, 4), between(74, 82), between(-4, 4)),
            Normalized(Vector3(between(-1, 1), between(-1, 1), between(-1, 1)))};
    constexpr float kReach = 8;
    float nearest = kReach;
    Bounds3i cells(Vector3i::Scene2MapPosition(ray.origin), 9);
    Vector3 end = ray.origin + ray.direction * kReach;
    // Shapes can stick out of their cells, but only rows between the rounded heights of both ends
    // count. A ray from 69.47 to 69.53 takes in rows 69 and 70, one that ends at 69.49 only row
    // 69.
    int lowest = Vector3i::RoundToInt(std::min(ray.origin.y, end.y)),
        highest = Vector3i::RoundToInt(std::max(ray.origin.y, end.y));
    for (Vector3i position : cells) {
      BlockData cell = world.map.GetBlockData(position);
      if (!cell.IsDestroyable() || position.y < lowest || position.y > highest) continue;
      Vector3 center = Vector3i::Map2ScenePosition(position) + cell.Block()->GetCenterOffset(cell, world.map, position);
      Vector3 size = cell.Block()->GetSize(cell, world.map, position);
      nearest = std::min(nearest, RayBoxCollision::RayBoxIntersection(ray, center, size));
    }
    auto hit = RayBoxCollision::Cast(world.map, ray, kReach);
    // A miss counts as the full reach, the value nearest starts with. Only distances are compared,
    // so it doesn't matter which of two equally near boxes is reported.
    EXPECT_FLOAT_EQ(hit ? hit->distance : kReach, nearest) << i;
  }
}

}  // namespace
