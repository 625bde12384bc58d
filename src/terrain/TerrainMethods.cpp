/*
 * Fills a chunk column by column with blocks, first light and heights. The two noise methods take
 * the surface from the same two-dimensional noise; the one with caves also asks Density, built
 * once for each chunk, where the rock is open. A column's height is the cell above its highest
 * solid block, and the air above the surface gets full sky light. The flat method uses no noise
 * but depends on where the map's window is.
 */
#include "terrain/TerrainMethods.h"

#include <algorithm>
#include <array>

#include "terrain/BiomeGenBase.h"
#include "terrain/PerlinSimplexNoise.h"
#include "world/Map.h"

namespace {

// A cell as new ground has it: a little light from below, and the sky's where it is seen.
BlockData NewCell(int id, int skyLight = 1) {
  return {id, 0, skyLight, 1};
}

// Writes air from lowest up to cell 127 so that these cells carry sky light 15.
void LightTheAir(ChunkContent& content, int x, int lowest, int z) {
  const BlockData air = NewCell(BlockSet::AIR_ID, 15);
  for (int y = lowest; y < 128; y++) content.SetBlock(air, x, y, z);
}

// Where a chunk lies in the noise. Its columns are whole numbers, wider than the map's so that no seed overflows them.
struct NoisePlace {
  // Widened before the sum: chunk 10 with an offset of 2147483647 would not fit into 32 bits.
  int64_t x, z;
  NoisePlace(Vector2i chunk, int32_t noiseBlockOffset)
      : x(int64_t{chunk.X} * 16 + noiseBlockOffset), z(int64_t{chunk.Z} * 16) {}

  // The highest cell of a column that may be solid, from 62 to 78.
  int GetBlockNoise(int column, int row) const {
    // Noise of 0.5 gives 16 * 0.5 + 62 = 70. The cast cuts the fraction off, so 78 needs noise of
    // a full 1.
    return static_cast<int>(
        16 * PerlinSimplexNoise::Noise(static_cast<float>(x + column) / 80, static_cast<float>(z + row) / 80) + 62);
  }
};

// How open the rock is: from 0.5 on there is a cave. The noise is sampled at the corners of the chunk, every 16 cells
// upwards, and is even in between.
class Density {
 public:
  static constexpr int PivotPointsFrequency = 16;
  // 78 / 16 + 2 = 6 levels, at heights 0 to 80. Cell 78 lies in level 4 and also reads level 5, so
  // one level fewer would read past the end.
  static constexpr int kLevels = 78 / PivotPointsFrequency + 2;  // up to the one above the highest hill

  explicit Density(const NoisePlace& place) {
    constexpr float NoiseXZScale = 1 / 75.0f, NoiseYScale = 2 / 3.0f;
    for (int level = 0; level < kLevels; level++) {
      const auto sample = [&](int column, int row) {
        // A level is 16 * 2 / 3, about 10.7, from the next in the noise, but the chunk's sides are
        // only 15 / 75 = 0.2 apart: openness changes far faster upwards than sideways.
        return PerlinSimplexNoise::Noise(static_cast<float>(place.x + column) * NoiseXZScale,
                                         static_cast<float>(place.z + row) * NoiseXZScale,
                                         static_cast<float>(PivotPointsFrequency * level) * NoiseYScale);
      };
      // The first digit of a corner's name stands for x, the second for z. Sampling at 15 rather
      // than 16 keeps the last column exactly within reach of its own chunk's samples.
      _corners[level] = {sample(0, 0), sample(0, 15), sample(15, 0), sample(15, 15)};
    }
  }

  // The values of all levels at one column.
  std::array<float, kLevels> At(int x, int z) const {
    constexpr float Fftn = 1 / 15.0f;
    const float east = static_cast<float>(x), north = static_cast<float>(z);
    std::array<float, kLevels> levels;
    for (int level = 0; level < kLevels; level++) {
      const auto [c00, c01, c10, c11] = _corners[level];
      // a runs along x at z = 0, b along x at z = 15, and the last step goes from a to b. With c00
      // = 0.2, c10 = 0.8 and x = 5, a is 0.4. Rearranging the terms may change the last bits, and
      // with them the caves.
      const float a = c00 + (c00 - c10) * east * -Fftn;
      const float b = c01 - (c01 - c11) * east * Fftn;
      levels[level] = a - (a - b) * north * Fftn;
    }
    return levels;
  }

 private:
  struct Corners {
    float c00, c01, c10, c11;
  };
  std::array<Corners, kLevels> _corners;
};

}  // namespace

bool FlatTerrainGenerator::GenerateTerrain(Vector2i chunk, int32_t, ChunkContent& content) const {
  // Checked before the first cell is written, because a refused content must still be air.
  if (!_map.IsCorrectChunkPosition(chunk)) return false;
  const BlockData dirt = NewCell(BlockSet::DIRT_ID);
  for (int x = 0; x < 16; x++) {
    for (int z = 0; z < 16; z++) {
      content.SetBlock(NewCell(BlockSet::BEDROCK_ID), x, 0, z);
      for (int y = 1; y < GroundHeight; y++) content.SetBlock(dirt, x, y, z);
      content.SetBlock(NewCell(BlockSet::DIRT_WITH_GRASS_ID), x, GroundHeight, z);
      // Dirt fills 1 to 48 and grass lies at 49, so the height is 50, where the lit air begins.
      content.SetHeight(x, z, GroundHeight + 1);
      LightTheAir(content, x, GroundHeight + 1, z);
    }
  }
  return true;
}

bool StandardTerrainMediumCaves::GenerateTerrain(Vector2i chunk, int32_t noiseBlockOffset,
                                                 ChunkContent& content) const {
  const NoisePlace place(chunk, noiseBlockOffset);
  const Density density(place);
  const BlockData bedrock = NewCell(BlockSet::BEDROCK_ID), stone = NewCell(BlockSet::STONE_ID);
  const BlockData cave = NewCell(BlockSet::AIR_ID), openAir = NewCell(BlockSet::AIR_ID, 15);

  for (int x = 0; x < 16; x++) {
    for (int z = 0; z < 16; z++) {
      const int surface = place.GetBlockNoise(x, z);
      LightTheAir(content, x, surface + 1, z);

      // Taken for each column, so the cover can change within a chunk.
      const BiomeGenBase& biome = BiomeGenBase::Get(content.Biome(x, z));
      const BlockData filler = NewCell(biome.fillerBlock);
      const auto levels = density.At(x, z);
      // True until the column's first solid cell from above. Open cells met before it see the sky
      // and get its light; those below are dark caves.
      bool first = true;
      for (int y = surface; y > 0; y--) {
        const int level = y / Density::PivotPointsFrequency;
        const float below = static_cast<float>(y % Density::PivotPointsFrequency);
        // Weighs the levels below and above the cell: y = 70 is 6 above level 4, so it takes 10
        // parts of level 4 and 6 of level 5.
        const float openness = ((16 - below) * levels[level] + below * levels[level + 1]) / 16;
        if (openness >= 0.5f) {
          content.SetBlock(first ? openAir : cave, x, y, z);
        } else if (first) {
          first = false;
          content.SetBlock(NewCell(biome.topBlock), x, y, z);
          content.SetHeight(x, z, y + 1);
        } else {
          // Depth counts from the hill's surface, not from the first solid cell. With surface 70,
          // filler reaches down to 67; where a cave mouth opens deeper than that, the top block
          // lies straight on stone.
          content.SetBlock(y < surface - 3 ? stone : filler, x, y, z);
        }
      }
      // Cell 0 is outside the loop above, so no cave can open the floor.
      content.SetBlock(bedrock, x, 0, z);
    }
  }
  return true;
}

// Takes its surface from the same noise as the method with caves, but reads no biomes: each column
// is bedrock, stone and one grass block.
bool StandardTerrainMethodNoCaves::GenerateTerrain(Vector2i chunk, int32_t noiseBlockOffset,
                                                   ChunkContent& content) const {
  const NoisePlace place(chunk, noiseBlockOffset);
  const BlockData stone = NewCell(BlockSet::STONE_ID, 15);
  for (int x = 0; x < 16; x++) {
    for (int z = 0; z < 16; z++) {
      const int surface = place.GetBlockNoise(x, z);
      content.SetBlock(NewCell(BlockSet::BEDROCK_ID), x, 0, z);
      for (int y = 1; y < surface; y++) content.SetBlock(stone, x, y, z);
      content.SetBlock(NewCell(BlockSet::DIRT_WITH_GRASS_ID), x, surface, z);
      content.SetHeight(x, z, surface + 1);
      LightTheAir(content, x, surface + 1, z);
    }
  }
  return true;
}
