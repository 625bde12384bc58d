#include "player/RespawnPlace.h"

#include <array>

#include "engine/Random.h"
#include "terrain/BiomeGenBase.h"
#include "world/Map.h"

namespace {

constexpr std::array kAround{Vector2i::Forward, Vector2i::Back, Vector2i::Right, Vector2i::Left};

int HeightAt(const Map& map, Vector3i column) {
  const Vector3i local = Chunk::ToLocalPosition(column);
  return map.GetChunk(Chunk::ToChunkPosition(column))->Height(local.x, local.z);
}

// The lowest free cell over the ground of the column, or 0 where nobody can stand.
int GroundAt(const Map& map, Vector3i column) {
  const ChunkPtr chunk = map.GetChunk(Chunk::ToChunkPosition(column));
  Vector3i cell = Chunk::ToLocalPosition(column);
  const int topBlock = BiomeGenBase::Get(chunk->Biome(cell.x, cell.z)).topBlock;
  for (cell.y = HeightAt(map, column); cell.y > 0; --cell.y) {
    if (chunk->GetBlock(cell + Vector3i::Down).Id() != topBlock) continue;
    const bool isFree = !chunk->GetBlock(cell).IsObstacle() && !chunk->GetBlock(cell + Vector3i::Up).IsObstacle();
    return isFree ? cell.y : 0;
  }
  return 0;
}

}  // namespace

Vector3i RespawnPlace::NearStart(const Map& map, Vector3i start) {
  constexpr int kTries = 3, kFarthest = 10;
  const auto somewhereNear = [&] {
    const int x = Random::Int(-kFarthest, kFarthest), z = Random::Int(-kFarthest, kFarthest);
    return Vector3i(start.x + x, start.y, start.z + z);
  };
  for (int i = 0; i < kTries; ++i) {
    Vector3i place = somewhereNear();
    int ground = GroundAt(map, place);
    for (size_t way = 0; ground == 0 && way < kAround.size(); ++way)
      ground = GroundAt(map, place + Vector3i(kAround[way]));
    place.y = ground;
    if (ground > 0) return place;
  }
  Vector3i place = somewhereNear();
  place.y = HeightAt(map, place);
  return place;
}

Vector3i RespawnPlace::NearBed(const Map& map, Vector3i bed) {
  if (!map.GetBlockData(bed + Vector3i::Up).IsObstacle()) return bed;
  for (Vector2i way : kAround) {
    if (GroundAt(map, bed + Vector3i(way)) >= 1) return bed + Vector3i(way);
  }
  return bed;
}
