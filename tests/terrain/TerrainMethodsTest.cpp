/*
 * Runs the terrain generators on bare chunk contents and reads back blocks, light and heights. A
 * generator takes a chunk position, a seed and a content whose biomes are already filled in,
 * writes into that content and returns whether it made anything. The flat one also needs a map,
 * whose window and bounds decide if it works at all. In what they write, Height is the first y
 * above the surface, so the top block is at Height - 1.
 */
#include "terrain/TerrainMethods.h"

#include <gtest/gtest.h>

#include "terrain/Meadow.h"
#include "world/Map.h"

namespace {

// Biomes have to be filled in before the call, because the generator picks the blocks of each
// column by them.
ChunkContentPtr Hills(Vector2i chunk, int32_t seed, const BiomeGenBase& biome = BiomeGenBase::Plains) {
  ChunkContentPtr content = ChunkContent::Create();
  content->Biomes.fill(biome.biomeId);
  EXPECT_TRUE(StandardTerrainMediumCaves().GenerateTerrain(chunk, seed, *content));
  return content;
}

}  // namespace

TEST(FlatTerrainGenerator, LaysGrassOnEarthInsideTheWindow) {
  Map map;
  // The window reaches from -2 to 2 but the world begins at -1, so the two limits can be tested
  // apart: {3, 0} fails the first, {-2, 0} the second.
  map.Init(Bounds2i({0, 0}, 2), Bounds2i({-1, -1}, {5, 5}), 0);
  const FlatTerrainGenerator flat(map);
  ChunkContentPtr content = ChunkContent::Create();
  ASSERT_TRUE(flat.GenerateTerrain({-1, 2}, 0, *content));
  for (int y = 0; y < 128; ++y) {
    // From below: bedrock at 0, earth from 1 to 48, one top block at 49, air from 50 on.
    const int id = y == 0 ? BlockSet::BEDROCK_ID : y < 49 ? BlockSet::DIRT_ID : y == 49 ? 2 : BlockSet::AIR_ID;
    EXPECT_EQ(content->GetBlock(15, y, 3), BlockData(id, 0, y > 49 ? 15 : 1, 1)) << y;
  }
  EXPECT_EQ(content->Height(15, 3), 50);

  // Beside the window, and in it but outside the world.
  for (Vector2i outside : {Vector2i(3, 0), Vector2i(-2, 0)}) {
    ChunkContentPtr air = ChunkContent::Create();
    EXPECT_FALSE(flat.GenerateTerrain(outside, 0, *air));
    // A refused chunk leaves the content untouched: not even air with its light is written.
    for (const auto& cell : air->Blocks) ASSERT_EQ(cell, 0u);
  }
}

TEST(StandardTerrainMediumCaves, CoversHillsAndHollows) {
  bool hasCave = false, hasHollow = false;
  // Sixty chunks along a diagonal, so that caves and hollows both turn up; the flags at the end
  // make sure that they did.
  for (int chunk = 0; chunk < 60; ++chunk) {
    const ChunkContentPtr content = Hills({chunk, -chunk}, 5, BiomeGenBase::Taiga);
    for (int x = 0; x < 16; ++x) {
      for (int z = 0; z < 16; ++z) {
        // Goes down through air in full light only. Cave air is dark and would stop it, so this
        // finds where daylight ends, which must agree with the stored height.
        int surface = 127;
        while (surface > 0 && content->GetBlock(x, surface, z) == BlockData(BlockSet::AIR_ID, 0, 15, 1)) --surface;
        const int height = content->Height(x, z);
        ASSERT_EQ(height, surface + 1);
        ASSERT_LE(height, 79);
        ASSERT_EQ(content->GetBlock(x, 0, z).Id(), BlockSet::BEDROCK_ID);
        ASSERT_EQ(content->GetBlock(x, height - 1, z).Id(), BlockSet::SnowBlockId);
        for (int y = 1; y < height - 1; ++y) {
          const BlockData cell = content->GetBlock(x, y, z);
          ASSERT_EQ(cell.Light(), 0x11) << "no sky below ground";
          if (cell.IsAir()) hasCave = true;
          // Earth may appear just in the upper layers. With height 70, a cell at y 64 or lower has
          // to be stone or a cave.
          ASSERT_TRUE(cell.IsAir() || y >= height - 5 || cell.Id() == BlockSet::STONE_ID);
        }
        if (height < 61) hasHollow = true;
      }
    }
  }
  EXPECT_TRUE(hasCave);
  EXPECT_TRUE(hasHollow);
}

TEST(StandardTerrainMediumCaves, TakesEachColumnsOwnBiome) {
  ChunkContentPtr content = ChunkContent::Create();
  content->Biomes.fill(BiomeGenBase::Desert.biomeId);
  // One taiga column in a desert; its neighbour at z 8 must stay sand.
  content->SetBiome(4, 9, BiomeGenBase::Taiga.biomeId);
  StandardTerrainMediumCaves().GenerateTerrain({0, 0}, 5, *content);
  // Depth 1 is the top block, as Height points one above it.
  const auto below = [&](int x, int z, int depth) {
    return content->GetBlock(x, content->Height(x, z) - depth, z).Id();
  };
  EXPECT_EQ(below(4, 8, 1), BlockSet::SAND_ID);
  EXPECT_EQ(below(4, 8, 2), BlockSet::SAND_ID);
  EXPECT_EQ(below(4, 9, 1), BlockSet::SnowBlockId);
  EXPECT_EQ(below(4, 9, 4), BlockSet::DIRT_ID);
  EXPECT_EQ(below(4, 9, 5), BlockSet::STONE_ID);
}

TEST(StandardTerrainMediumCaves, MovesTheSameLandAlongXForAnotherSeed) {
  // Seed 32 moves the land by 32 blocks, which is two chunks: chunk 3 with seed 32 starts at 3 *
  // 16 + 32 = 80, just as chunk 5 does with seed 0. The third content shows that the seed matters
  // at all.
  const ChunkContentPtr moved = Hills({3, 7}, 32), original = Hills({5, 7}, 0), other = Hills({3, 7}, 0);
  EXPECT_TRUE(std::equal(moved->Blocks.begin(), moved->Blocks.end(), original->Blocks.begin()));
  EXPECT_FALSE(std::equal(moved->Blocks.begin(), moved->Blocks.end(), other->Blocks.begin()));
}

TEST(StandardTerrainMethodNoCaves, LeavesNoHoles) {
  const ChunkContentPtr hollow = Hills({0, 0}, 5);
  ChunkContentPtr content = ChunkContent::Create();
  ASSERT_TRUE(StandardTerrainMethodNoCaves().GenerateTerrain({0, 0}, 5, *content));
  const int height = content->Height(8, 8);
  // Same seed and chunk as the hollow land: caves can lower the surface but not raise it.
  EXPECT_GE(height, hollow->Height(8, 8));
  EXPECT_EQ(content->GetBlock(8, height - 1, 8).Id(), BlockSet::DIRT_WITH_GRASS_ID);
  // Here stone begins right below the top block, without a layer of earth.
  for (int y = 1; y < height - 1; ++y) EXPECT_EQ(content->GetBlock(8, y, 8).Id(), BlockSet::STONE_ID);
  EXPECT_EQ(content->GetBlock(8, height, 8), BlockData(BlockSet::AIR_ID, 0, 15, 1));
}
