/*
 * Builds each chunk in a fixed chain: biome ids for the 256 columns, ground from the terrain
 * method, decoration, then the Chunk that takes over the content. The biomes are stored first
 * because the ground step may read them; a flat world has none and skips that step. GetChunks runs
 * the chain for each position and starts the creature pass only after the last chunk is made.
 */
#include "terrain/MapGenerator.h"

#include <algorithm>

#include "engine/Errors.h"
#include "terrain/BiomeDecorator.h"
#include "terrain/BiomeGenBase.h"
#include "world/Map.h"

namespace {

const Map& CurrentMap() {
  if (const Map* map = Map::Instance()) return *map;
  throw InvalidOperationError("Land needs a map");
}

}  // namespace

// _map is the first member, so it is bound before the flat method takes it, and a missing map
// throws before anything else is built.
MapGenerator::MapGenerator(GeneratorType type, int32_t seed, bool setChangedFlag, CreaturePass addCreatures)
    : _map(CurrentMap()),
      _noiseBlockOffset(seed),
      _setChangedFlag(setChangedFlag),
      _biomeGenLayer(type == GeneratorType::Flat ? nullptr : GenLayer::InitAllBiomeGenerators(seed)),
      _generator(type == GeneratorType::Flat
                     ? std::unique_ptr<ITerrainGenerationMethod>(std::make_unique<FlatTerrainGenerator>(_map))
                     : std::make_unique<StandardTerrainMediumCaves>()),
      _addCreatures(std::move(addCreatures)) {}

std::vector<ChunkPtr> MapGenerator::GetChunks(std::span<const Vector2i> newCoords) const {
  std::vector<ChunkPtr> chunks;
  for (Vector2i position : newCoords) {
    if (ChunkPtr chunk = GenerateChunk(position)) chunks.push_back(std::move(chunk));
  }
  if (_addCreatures) std::ranges::for_each(chunks, _addCreatures);
  return chunks;
}

ChunkPtr MapGenerator::GenerateChunk(Vector2i position) const {
  ChunkContentPtr content = ChunkContent::Create();
  const BiomeGenBase* biome = &BiomeGenBase::None;
  if (_biomeGenLayer) {
    const std::vector<int> ids = _biomeGenLayer->GetInts(16 * position.X, 16 * position.Z, 16, 16);
    // The ids run along x first: column x = 3, z = 2 is read from index 3 + 16 * 2 = 35.
    for (int x = 0; x < 16; x++)
      for (int z = 0; z < 16; z++) content->SetBiome(x, z, static_cast<uint8_t>(ids[x + 16 * z]));
    // One column decides what grows in the chunk: another one in each, so that no biome loses its borders.
    biome = &BiomeGenBase::Get(content->Biome(position.X & 15, position.Z & 15));
  }
  if (!_generator->GenerateTerrain(position, _noiseBlockOffset, *content)) return nullptr;

  // Each chunk has a generator of its own, so its decoration does not depend on which chunks were
  // made before.
  const int32_t seed = Chunk::GenerateChunkSeed(_map.Seed(), position);
  Randomizer random(seed);
  BiomeDecorator::Decorate(*biome, *content, random);

  auto chunk = std::make_shared<Chunk>(position, std::move(content), seed);
  chunk->WasChanged = _setChangedFlag;
  return chunk;
}
