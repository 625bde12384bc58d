#include "world/ChunkletsBounds3i.h"

#include <algorithm>

#include "world/Map.h"

ChunkletsBounds3i::ChunkletsBounds3i(Vector3i min, Vector3i max) : Min(min), Max(max) {
  Min.y = std::max(0, Min.y);
  Max.y = std::min(Max.y, Map::MaxChunkletY - 1);
}

ChunkletsBounds3i::ChunkletsBounds3i(Vector3i center, int extends)
    : ChunkletsBounds3i(center - Vector3i::One * extends, center + Vector3i::One * extends) {}

bool ChunkletsBounds3i::Contains(Vector3i chunklet) const {
  return Min.x <= chunklet.x && chunklet.x <= Max.x && Min.y <= chunklet.y && chunklet.y <= Max.y &&
         Min.z <= chunklet.z && chunklet.z <= Max.z;
}

void ChunkletsBounds3i::GetVectorsIntoList(std::vector<Vector3i>& list) const {
  list.clear();
  for (int x = Min.x; x <= Max.x; ++x)
    for (int y = Min.y; y <= Max.y; ++y)
      for (int z = Min.z; z <= Max.z; ++z) list.emplace_back(x, y, z);
}

void ChunkletsBounds3i::Substract(const ChunkletsBounds3i& other, std::vector<Vector3i>& list) const {
  GetVectorsIntoList(list);
  std::erase_if(list, [&](Vector3i chunklet) { return other.Contains(chunklet); });
}
