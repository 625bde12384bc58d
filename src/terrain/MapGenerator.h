// Makes the chunks that a single player's world does not have on disk. The same seed and place always give the same
// chunk, to the last bit: what nobody has changed is not stored but made again, so whatever shapes the land (noise,
// random numbers, the order of draws) must never change.
//
//   MapGenerator generator(MapGenerator::GeneratorType::CavesAndWood, level.Seed(), isCreative, addAnimals);
//   for (ChunkPtr& chunk : generator.GetChunks(missing)) map.SetChunk(chunk);
//
// Any number of threads may generate at once, without waiting for each other.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "core/maths/Vector2i.h"
#include "terrain/GenLayer.h"
#include "terrain/TerrainMethods.h"
#include "world/Chunk.h"

class Map;

class MapGenerator {
 public:
  enum class GeneratorType : int32_t {
    Flat,          // neither biomes nor plants nor ores
    CavesAndWood,  // hills and caves with all of them
  };

  // Is told of each new chunk, on the thread that made it and before it is in the window, to give it its first animals.
  using CreaturePass = std::function<void(const ChunkPtr&)>;

  // For the map there is; without one, an InvalidOperationError. The flag is what WasChanged of every new chunk is:
  // true stores the chunk even if nobody ever changes it.
  MapGenerator(GeneratorType type, int32_t seed, bool setChangedFlag, CreaturePass addCreatures = nullptr);

  // New chunks in the order of their positions. One is left out when a flat world's window has moved off its place
  // meanwhile.
  std::vector<ChunkPtr> GetChunks(std::span<const Vector2i> newCoords) const;

  // A single one, without animals; none where GetChunks would leave it out.
  ChunkPtr GenerateChunk(Vector2i position) const;

 private:
  const Map& _map;
  const int32_t _noiseBlockOffset;
  const bool _setChangedFlag;
  const std::unique_ptr<GenLayer> _biomeGenLayer;  // none in flat worlds
  const std::unique_ptr<ITerrainGenerationMethod> _generator;
  const CreaturePass _addCreatures;
};
