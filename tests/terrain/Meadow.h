// Even ground for tests: the top block of a biome over stone, with air above, in a single content.
#pragma once

#include "terrain/BiomeGenBase.h"
#include "world/ChunkContent.h"

inline ChunkContentPtr Meadow(const BiomeGenBase& biome, int height = 64) {
  ChunkContentPtr content = ChunkContent::Create();
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      content->SetBiome(x, z, biome.biomeId);
      content->SetHeight(x, z, height);
      for (int y = 0; y < 128; ++y) {
        const int id = y >= height ? BlockSet::AIR_ID : y == height - 1 ? int{biome.topBlock} : BlockSet::STONE_ID;
        content->SetBlock(BlockData(y == 0 ? BlockSet::BEDROCK_ID : id, 0, y >= height ? 15 : 1, 1), x, y, z);
      }
    }
  }
  return content;
}
