// The kinds of land: what covers the ground, what grows on it and who lives there. Each column of a chunk has the id of
// its biome.
//
//   const BiomeGenBase& biome = BiomeGenBase::Get(content.GetBiome(x, z));
//   if (cell.Id() == biome.topBlock) ...
//
// The table stands before main begins and never changes.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "terrain/Decorators.h"
#include "terrain/SpawnList.h"
#include "world/blocks/BlockIds.h"

struct DecoratorsPerChunk {
  int count;  // of tries, give or take a tenth
  Decorator decorator;
};

struct BiomeGenBase {
  uint8_t biomeId;
  std::string_view biomeName;
  uint32_t color = 0;  // red << 16 | green << 8 | blue

  float temperature = 0.5f, rainfall = 0.5f;
  float minHeight = 0.1f, maxHeight = 0.3f;
  bool enableRain = true, enableSnow = false;

  uint8_t topBlock = BlockSet::DIRT_WITH_GRASS_ID;  // of the first solid cell from above
  uint8_t fillerBlock = BlockSet::DIRT_ID;          // of those below, down to 3 under the surface
  std::span<const DecoratorsPerChunk> decorations = {};

  SpawnList spawnableMonsterList = {}, spawnableCreatureList = {};

  // Empty for creatures of water and caves: no land has any yet.
  const SpawnList& GetSpawnableList(CreatureType type) const;

  // The biome of an id; plains for an id that no biome has, as a damaged file may hold.
  static const BiomeGenBase& Get(int id);

  static const BiomeGenBase None;  // nothing grows, nobody lives; flat worlds are decorated as this, but are plains
  static const BiomeGenBase Plains, Desert, Savana, Forest, Taiga;
};
