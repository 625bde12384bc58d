/*
 * Grows one tree at the edge of a chunk and checks single blocks of its trunk and crown.
 */
#include "terrain/TreeGenerator.h"

#include <gtest/gtest.h>

#include "support/World.h"

TEST(TreeGenerator, GrowsOnTheHighestBlockAcrossChunks) {
  World world({.radius = 1, .ground = 64});
  TreeGenerator(world.map).Generate(15, 3);
  // With the ground at 64 the top block is at 63, and the trunk takes its place.
  for (int y = 63; y <= 70; ++y) EXPECT_EQ(world.map.GetBlockData(15, y, 3).Id(), BlockSet::WOOD_ID) << y;
  EXPECT_EQ(world.map.GetBlockData(15, 62, 3).Id(), BlockSet::STONE_ID);
  EXPECT_EQ(world.map.GetBlockData(15, 75, 3).Id(), BlockSet::LEAVES_ID);
  // Six blocks from the trunk, which puts it in the next chunk. Higher up the crown is narrower:
  // at 73 there is nothing four blocks away.
  EXPECT_EQ(world.map.GetBlockData(21, 69, 3).Id(), BlockSet::LEAVES_ID);
  EXPECT_TRUE(world.map.GetBlockData(22, 69, 3).IsAir());
  EXPECT_TRUE(world.map.GetBlockData(19, 73, 3).IsAir());
}
