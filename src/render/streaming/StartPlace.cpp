#include "render/streaming/StartPlace.h"

#include <span>

#include "core/maths/AABB.h"
#include "terrain/BiomeGenBase.h"
#include "world/Block.h"
#include "world/Map.h"

namespace {

bool IsFree(const Map& map, Vector3i block) {
  return map.GetBlockData(block).IsTransparent() && map.GetBlockData(block + Vector3i::Up).IsTransparent();
}

Vector3 RaiseOutOfGround(const Map& map, Vector3 point) {
  constexpr float kStep = 0.125f;
  constexpr int kHighest = 126;
  for (Vector3 raised = point; Vector3i::Scene2MapPosition(raised).y <= kHighest; raised.y += kStep) {
    if (IsFree(map, Vector3i::Scene2MapPosition(raised))) return raised;
  }
  return point;
}

bool TouchesWall(const Map& map, Vector3 point) {
  constexpr float kHalfWidth = 0.3f, kHeight = 1.8f;
  const AABB body(point.x - kHalfWidth, point.y, point.z - kHalfWidth, point.x + kHalfWidth, point.y + kHeight,
                  point.z + kHalfWidth);
  for (Vector3i way : std::span(Vector3i::Directions).first(4)) {
    const Vector3i beside = Vector3i::Scene2MapPosition(point) + way;
    const BlockData cell = map.GetBlockData(beside);
    const Block* block = cell.IsObstacle() ? cell.Block() : nullptr;
    if (block && block->GetCollisionBoundingBox(cell, beside, map).IntersectWith(body)) return true;
  }
  return false;
}

}  // namespace

int StartPlace::GroundAt(const Map& map, Vector3i column) {
  ChunkPtr chunk = map.GetChunk(Chunk::ToChunkPosition(column));
  Vector3i local = Chunk::ToLocalPosition(column);
  const int topBlock = BiomeGenBase::Get(chunk->Biome(local.x, local.z)).topBlock;
  for (local.y = chunk->Height(local.x, local.z); local.y > 0; --local.y) {
    const int below = chunk->GetBlock(local + Vector3i::Down).Id();
    if (below == BlockSet::WOOD_ID) return 0;
    if (below != topBlock) continue;
    bool isFree = !chunk->GetBlock(local).IsObstacle() && !chunk->GetBlock(local + Vector3i::Up).IsObstacle();
    return isFree ? local.y : 0;
  }
  return 0;
}

Vector3i StartPlace::Find(const Map& map, Vector3i near) {
  for (Vector2i way : {Vector2i(), Vector2i::Forward, Vector2i::Back, Vector2i::Right, Vector2i::Left}) {
    const Vector3i column = near + Vector3i(way);
    if (int ground = GroundAt(map, column)) return {column.x, ground, column.z};
  }
  const Vector3i local = Chunk::ToLocalPosition(near);
  return {near.x, map.GetChunk(Chunk::ToChunkPosition(near))->Height(local.x, local.z), near.z};
}

Vector3 StartPlace::MakeFree(const Map& map, Vector3 point) {
  point = RaiseOutOfGround(map, point);
  return TouchesWall(map, point) ? Vector3i::Map2ScenePosition(Vector3i::Scene2MapPosition(point)) : point;
}
