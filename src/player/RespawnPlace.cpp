#include "player/RespawnPlace.h"

#include "engine/Random.h"
#include "render/streaming/StartPlace.h"
#include "world/Map.h"

Vector3i RespawnPlace::NearStart(const Map& map, Vector3i start) {
  constexpr int kTries = 3, kFarthest = 10;
  const auto somewhereNear = [&] {
    const int x = Random::Int(-kFarthest, kFarthest), z = Random::Int(-kFarthest, kFarthest);
    return Vector3i(start.x + x, start.y, start.z + z);
  };
  for (int i = 0; i < kTries; ++i) {
    if (const auto ground = StartPlace::FindGround(map, somewhereNear())) return *ground;
  }
  return StartPlace::Find(map, somewhereNear());
}

Vector3i RespawnPlace::NearBed(const Map& map, Vector3i bed) {
  const auto canStand = [&](Vector3i place) {
    const auto room = StartPlace::FindRoom(map, Vector3i::Map2ScenePosition(place));
    const bool isInside = room && Vector3i::Scene2MapPosition(*room) == place;  // not on top of what stands there
    return isInside && map.GetBlockData(place + Vector3i::Down).IsObstacle();
  };
  for (Vector2i way : {Vector2i(), Vector2i::Forward, Vector2i::Back, Vector2i::Right, Vector2i::Left}) {
    if (canStand(bed + Vector3i(way))) return bed + Vector3i(way);
  }
  return Vector3i::Scene2MapPosition(StartPlace::MakeFree(map, Vector3i::Map2ScenePosition(bed)));
}
