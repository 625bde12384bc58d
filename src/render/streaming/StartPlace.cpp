/*
 * Searches loaded chunks for a spot where a body fits; it only reads the map and keeps nothing
 * between calls. Find asks FindGround for open ground and otherwise starts MakeFree at the height
 * of the column. MakeFree climbs and tries FindRoom at each step. Find and FindGround take map
 * blocks, FindRoom and MakeFree scene points, so callers must convert between them.
 */
#include "render/streaming/StartPlace.h"

#include <algorithm>
#include <vector>

#include "core/maths/AABB.h"
#include "terrain/BiomeGenBase.h"
#include "world/Block.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

// The lowest cell over the ground of a column in which one can stand, or 0 without one.
int GroundAt(const Map& map, Vector3i column) {
  ChunkPtr chunk = map.GetChunk(Chunk::ToChunkPosition(column));
  Vector3i local = Chunk::ToLocalPosition(column);
  const int topBlock = BiomeGenBase::Get(chunk->Biome(local.x, local.z)).topBlock;
  // Goes down to the first top block of the biome, which alone decides. With that at 64 under
  // leaves, the result is 65 if 65 and 66 are free. Wood met on the way ends the search.
  for (local.y = chunk->Height(local.x, local.z); local.y > 0; --local.y) {
    const int below = chunk->GetBlock(local + Vector3i::Down).Id();
    if (below == BlockSet::WOOD_ID) return 0;
    if (below != topBlock) continue;
    bool isFree = !chunk->GetBlock(local).IsObstacle() && !chunk->GetBlock(local + Vector3i::Up).IsObstacle();
    return isFree ? local.y : 0;
  }
  return 0;
}

// Whether one who opens doors gets away from there. A hollow without a way out is small.
bool HasWayOut(const Map& map, Vector3i place) {
  constexpr size_t kLargestHollow = 500;
  const auto isFree = [&](Vector3i cell) {
    const BlockData data = map.GetBlockData(cell);
    if (!data.IsObstacle()) return true;
    const Shape shape = data.Block()->Shape();
    return shape == Shape::Door || shape == Shape::TrapDoor || shape == Shape::FenceGate;
  };
  std::vector<Vector3i> reached{place};
  // Breadth first: the list grows while it is read, and a closed hollow uses it up. The limit also
  // bounds the linear search for known cells. The neighbours of one cell can carry the count past
  // 500, hence the >= below.
  for (size_t i = 0; i < reached.size() && reached.size() < kLargestHollow; ++i) {
    for (Vector3i way : Vector3i::Directions) {
      const Vector3i next = reached[i] + way;
      const bool isNew = std::ranges::find(reached, next) == reached.end();
      if (isNew && isFree(next) && isFree(next + Vector3i::Up)) reached.push_back(next);
    }
  }
  return reached.size() >= kLargestHollow;
}

}  // namespace

std::optional<Vector3i> StartPlace::FindGround(const Map& map, Vector3i near) {
  for (Vector2i way : {Vector2i(), Vector2i::Forward, Vector2i::Back, Vector2i::Right, Vector2i::Left}) {
    const Vector3i column = near + Vector3i(way);
    if (int ground = GroundAt(map, column)) return Vector3i(column.x, ground, column.z);
  }
  return std::nullopt;
}

Vector3i StartPlace::Find(const Map& map, Vector3i near) {
  if (const auto ground = FindGround(map, near)) return *ground;
  const Vector3i local = Chunk::ToLocalPosition(near);
  const int height = map.GetChunk(Chunk::ToChunkPosition(near))->Height(local.x, local.z);  // glass does not count
  return Vector3i::Scene2MapPosition(MakeFree(map, Vector3i::Map2ScenePosition({near.x, height, near.z})));
}

std::optional<Vector3> StartPlace::FindRoom(const Map& map, Vector3 point) {
  constexpr float kWidth = 0.6f, kHeight = 1.8f;
  AABB body = AABB(0, 0, 0, kWidth, kHeight, kWidth).TranslateEntityBB(point);
  return map.MakeRoom(body) ? std::optional(body.Feet()) : std::nullopt;
}

Vector3 StartPlace::MakeFree(const Map& map, Vector3 point, bool canDig) {
  constexpr float kStep = 0.125f, kHighest = 126;
  std::optional<Vector3> hollow;
  // With room first at 64.25, a start at 64 takes three tries. One who cannot dig goes on past
  // closed hollows, but the lowest is kept in case nothing better comes; the last resort is the
  // point itself.
  for (Vector3 raised = point; raised.y <= kHighest; raised.y += kStep) {
    const auto room = FindRoom(map, raised);
    if (room && (canDig || HasWayOut(map, Vector3i::Scene2MapPosition(*room)))) return *room;
    if (!hollow) hollow = room;
  }
  return hollow.value_or(point);
}
