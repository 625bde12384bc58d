// A square of generated land, held in memory.
#pragma once

#include <cstdint>
#include <vector>

#include "core/maths/Vector2i.h"
#include "terrain/MapGenerator.h"
#include "world/Map.h"

class Land {
 public:
  // `chunks` to each side of the one that holds the column.
  Land(int32_t seed, Vector2i column, int chunks);

  // The square, by columns.
  Vector2i Min() const { return _firstChunk * 16; }
  Vector2i Max() const { return Min() + Vector2i(_width * 16 - 1, _width * 16 - 1); }
  bool Contains(int x, int z) const { return x >= Min().X && z >= Min().Z && x <= Max().X && z <= Max().Z; }

  // Only inside the square; y from 0 to 127.
  BlockData GetBlock(int x, int y, int z) const { return ChunkAt(x, z).GetBlock(x & 15, y, z & 15); }
  int Height(int x, int z) const { return ChunkAt(x, z).Height(x & 15, z & 15); }
  int Biome(int x, int z) const { return ChunkAt(x, z).Biome(x & 15, z & 15); }

 private:
  const Chunk& ChunkAt(int x, int z) const {
    return *_chunks[((x >> 4) - _firstChunk.X) * _width + (z >> 4) - _firstChunk.Z];
  }

  Map _map;
  Vector2i _firstChunk;
  int _width;
  std::vector<ChunkPtr> _chunks;
};
