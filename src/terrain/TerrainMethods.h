// The ground of a new chunk: cells with their first light, and heights. The noise methods read the biomes that the
// content already has.
//
//   StandardTerrainMediumCaves().GenerateTerrain(chunk, worldSeed, *content);
//
// Methods never change: any thread may use them.
#pragma once

#include <cstdint>

#include "core/maths/Vector2i.h"
#include "world/ChunkContent.h"

class Map;

class ITerrainGenerationMethod {
 public:
  virtual ~ITerrainGenerationMethod() = default;

  // Fills a content of air. The offset moves the land along x. False when the method has no ground for that place; the
  // content is then still air.
  virtual bool GenerateTerrain(Vector2i chunk, int32_t noiseBlockOffset, ChunkContent& content) const = 0;
};

// Grass on earth, level to the horizon, wherever the map's window is now.
class FlatTerrainGenerator : public ITerrainGenerationMethod {
 public:
  static constexpr int GroundHeight = 49;  // of the grass

  explicit FlatTerrainGenerator(const Map& map) : _map(map) {}
  bool GenerateTerrain(Vector2i chunk, int32_t noiseBlockOffset, ChunkContent& content) const override;

 private:
  const Map& _map;
};

// Hills between 62 and 78, hollow with caves, covered as the biome of each column says.
class StandardTerrainMediumCaves : public ITerrainGenerationMethod {
 public:
  bool GenerateTerrain(Vector2i chunk, int32_t noiseBlockOffset, ChunkContent& content) const override;
};

// The same hills, solid and green all over. No kind of world uses it yet.
class StandardTerrainMethodNoCaves : public ITerrainGenerationMethod {
 public:
  bool GenerateTerrain(Vector2i chunk, int32_t noiseBlockOffset, ChunkContent& content) const override;
};
