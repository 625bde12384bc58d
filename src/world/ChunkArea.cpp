#include "world/ChunkArea.h"

#include "world/Map.h"

ChunkArea::ChunkArea(const Map& map, Vector2i middle) {
  for (int x = 0; x < 3; ++x) {
    for (int z = 0; z < 3; ++z) {
      ChunkPtr chunk = map.GetChunk(middle + Vector2i(x - 1, z - 1));
      if (chunk->IsStub()) continue;
      size_t place = ChunkOf(At(x * 16, 0, z * 16));
      _contents[place] = chunk->Content();
      _chunks[place] = std::move(chunk);
    }
  }
}
