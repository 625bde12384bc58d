#include "world/RayBoxCollision.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "world/Block.h"
#include "world/Map.h"

namespace {

constexpr float kMiss = std::numeric_limits<float>::max();

// Where a ray enters a box: how far along, and through a face of which axis (-1 from inside).
struct Entry {
  float distance = 0;
  int axis = -1;
};

Entry Enter(const Ray& ray, Vector3 center, Vector3 size) {
  Entry entry;
  float leave = kMiss;
  for (int axis = 0; axis < 3; ++axis) {
    float toMin = center[axis] - size[axis] * 0.5f - ray.origin[axis];
    float toMax = center[axis] + size[axis] * 0.5f - ray.origin[axis];
    if (ray.direction[axis] == 0) {
      if (toMin > 0 || toMax < 0) return {kMiss};
      continue;
    }
    float a = toMin / ray.direction[axis], b = toMax / ray.direction[axis];
    if (std::min(a, b) > entry.distance) entry = {std::min(a, b), axis};
    leave = std::min(leave, std::max(a, b));
  }
  return entry.distance <= leave ? entry : Entry{kMiss};
}

// The side by which a ray enters, if the face lies where the cell alone, without its neighbours, would have it.
CardinalDirections SideOf(const Map& map, BlockData cell, Vector3i position, const Ray& ray, int axis) {
  if (axis < 0) return CardinalDirections::None;
  const Block& block = *cell.Block();
  float sign = ray.direction[axis] > 0 ? -0.5f : 0.5f;
  float face = block.GetCenterOffset(cell, map, position)[axis] + sign * block.GetSize(cell, map, position)[axis];
  float ownFace = block.GetCenterOffset(cell)[axis] + sign * block.GetSize(cell)[axis];
  if (!NearlyEqual(face, ownFace)) return CardinalDirections::None;
  constexpr CardinalDirections kLow[] = {CardinalDirections::West, CardinalDirections::Bottom,
                                         CardinalDirections::South};  // the scene's x runs against the map's
  constexpr CardinalDirections kHigh[] = {CardinalDirections::East, CardinalDirections::Top, CardinalDirections::North};
  return (ray.direction[axis] > 0 ? kLow : kHigh)[axis];
}

}  // namespace

namespace RayBoxCollision {

float RayBoxIntersection(const Ray& ray, Vector3 center, Vector3 size) {
  return Enter(ray, center, size).distance;
}

std::optional<Hit> Cast(const Map& map, const Ray& ray, float reach) {
  Hit nearest{{}, CardinalDirections::None, {}, reach};
  BlockData hitCell;
  int hitAxis = -1;
  auto test = [&](Vector3i position) {
    BlockData cell = map.GetBlockData(position);
    if (!cell.IsDestroyable()) return;
    const Block& block = *cell.Block();
    Vector3 center = Vector3i::Map2ScenePosition(position) + block.GetCenterOffset(cell, map, position);
    Entry entry = Enter(ray, center, block.GetSize(cell, map, position));
    if (entry.distance >= nearest.distance) return;
    nearest.block = position;
    nearest.distance = entry.distance;
    hitCell = cell;
    hitAxis = entry.axis;
  };

  // From cell to cell along the ray. `next` is how far along it the border of the present cell lies on each axis.
  Vector3i cell = Vector3i::Scene2MapPosition(ray.origin);
  int highest = std::max(cell.y, Vector3i::RoundToInt(ray.origin.y + ray.direction.y * reach));
  Vector3i step;
  Vector3 next(kMiss), apart(kMiss);
  Vector3 center = Vector3i::Map2ScenePosition(cell);
  for (int axis = 0; axis < 3; ++axis) {
    float direction = ray.direction[axis];
    if (direction == 0) continue;
    float sign = direction > 0 ? 1.0f : -1.0f;
    step[axis] = static_cast<int>(axis == 0 ? -sign : sign);
    next[axis] = (center[axis] + sign * 0.5f - ray.origin[axis]) / direction;
    apart[axis] = 1 / std::abs(direction);
  }
  for (float entered = 0; entered < nearest.distance;) {
    test(cell);
    if (cell.y < highest) test(cell + Vector3i::Up);  // some plants reach a little below their cell
    int axis = next.x < next.y ? (next.x < next.z ? 0 : 2) : (next.y < next.z ? 1 : 2);
    entered = next[axis];
    next[axis] += apart[axis];
    cell[axis] += step[axis];
  }
  if (hitCell.IsAir() || NearlyEqual(nearest.distance, reach)) return std::nullopt;
  nearest.point = ray.origin + ray.direction * nearest.distance;
  nearest.side = SideOf(map, hitCell, nearest.block, ray, hitAxis);
  return nearest;
}

bool IsBlocked(const Map& map, Vector3 from, Vector3 to) {
  Vector3 way = to - from;
  float distance = glm::length(way);
  return distance > 0 && Cast(map, {from, way / distance}, distance);
}

}  // namespace RayBoxCollision
