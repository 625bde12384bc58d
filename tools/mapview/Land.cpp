/*
 * Generates a whole square of chunks at once and holds it, asking for them with z running fastest,
 * as ChunkAt counts them.
 */
#include "Land.h"

Land::Land(int32_t seed, Vector2i column, int chunks)
    : _firstChunk(Chunk::ToChunkPosition(column) - Vector2i(chunks, chunks)), _width(2 * chunks + 1) {
  const Bounds2i window(Chunk::ToChunkPosition(column), chunks);
  _map.Init(window, window, seed);

  std::vector<Vector2i> positions;
  for (int x = 0; x < _width; x++)
    for (int z = 0; z < _width; z++) positions.push_back(_firstChunk + Vector2i(x, z));
  _chunks = MapGenerator(MapGenerator::GeneratorType::CavesAndWood, seed, false).GetChunks(positions);
}
