#include "player/RespawnPlace.h"

#include <array>

#include "engine/Random.h"
#include "render/streaming/StartPlace.h"
#include "world/Map.h"

namespace {

constexpr std::array kAround{Vector2i::Forward, Vector2i::Back, Vector2i::Right, Vector2i::Left};

int HeightAt(const Map& map, Vector3i column) {
  const Vector3i local = Chunk::ToLocalPosition(column);
  return map.GetChunk(Chunk::ToChunkPosition(column))->Height(local.x, local.z);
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
    int ground = StartPlace::GroundAt(map, place);
    for (size_t way = 0; ground == 0 && way < kAround.size(); ++way)
      ground = StartPlace::GroundAt(map, place + Vector3i(kAround[way]));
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
    if (StartPlace::GroundAt(map, bed + Vector3i(way)) >= 1) return bed + Vector3i(way);
  }
  return bed;
}
