/*
 * Fills a chunk in two passes that share one random sequence: first the veins of the ore table,
 * then the decorations listed by the biome. Adding, removing or reordering a draw therefore
 * changes whatever is drawn after it. The ground height bounds the ores and gives the decorators
 * their starting cell.
 */
#include "terrain/BiomeDecorator.h"

#include <algorithm>
#include <cmath>

#include "terrain/BiomeGenBase.h"
#include "terrain/WorldGenMinable.h"

namespace {

struct Ore {
  int veins;
  WorldGenMinable generator;
  int lowest, highest;  // from which height to below which
};

// clang-format off
constexpr Ore ores[] = {
    {20, {BlockSet::DIRT_ID,        32}, 0, 128},
    {10, {BlockSet::GRAVEL_ID,      32}, 0, 128},
    {10, {BlockSet::SAND_ID,        24}, 0, 128},
    {20, {BlockSet::COAL_ORE_ID,    16}, 0, 128},
    {20, {BlockSet::IRON_ORE_ID,     8}, 0,  64},
    { 2, {BlockSet::GOLD_ORE_ID,     8}, 0,  32},
    { 1, {BlockSet::DIAMOND_ORE_ID,  7}, 0,  16},
};
// clang-format on

void GenerateOres(ChunkContent& content, Randomizer& random) {
  for (const Ore& ore : ores) {
    for (int i = 0; i < ore.veins; i++) {
      // Declared one after the other, x is drawn before z on every compiler; as two arguments of
      // one call their order would be open.
      const int x = random.Next(16), z = random.Next(16);
      // The ground caps the range: with a height of 70, coal is drawn below 70 instead of 128,
      // while diamond stays below 16.
      const int y = random.Next(ore.lowest, std::min(ore.highest, content.Height(x, z)));
      ore.generator.Decorate(content, random, x, y, z);
    }
  }
}

// A tenth more or less than the count, in whole tries: 9 to 11 for 10, 0 to 2 for 1.
int DrawTries(int count, Randomizer& random) {
  const float least = static_cast<float>(count) * 0.9f, most = static_cast<float>(count) * 1.1f;
  return random.Next(static_cast<int>(least), static_cast<int>(std::ceil(most)) + 1);
}

}  // namespace

void BiomeDecorator::Decorate(const BiomeGenBase& biome, ChunkContent& content, Randomizer& random) {
  // Compares addresses, so only the one None object counts, not a copy of it.
  if (&biome == &BiomeGenBase::None) return;
  GenerateOres(content, random);
  for (const DecoratorsPerChunk& decoration : biome.decorations) {
    for (int tries = DrawTries(decoration.count, random); tries > 0; tries--) {
      const int x = random.Next(16), z = random.Next(16);
      // A try that hits another biome's column is used up, so a biome that covers a quarter of the
      // chunk gets about a quarter of its plants. The height is read anew at each try, since trees
      // planted before may have raised it.
      if (content.Biome(x, z) == biome.biomeId) decoration.decorator(content, random, x, content.Height(x, z), z);
    }
  }
}
