/*
 * Walks a mob straight to a goal: a path is made from its last cell alone, with no search around
 * blocks. The GetPath methods make one, SetPath takes it on, and OnUpdateNavigation, once a tick,
 * passes its target to the MoveHelper. Follow marks the path as finished on arrival, or drops it
 * when the mob is stuck.
 */
#include "entities/ai/PathNavigate.h"

#include <cmath>

#include "entities/mobs/Mob.h"
#include "world/Block.h"
#include "world/Map.h"

namespace {

constexpr Vector3i MapCell(Vector3i scenePoint) {
  return scenePoint.InvertXCoord();
}

bool IsWater(Vector3i cell) {
  const Block* block = Map::Instance()->GetBlock(cell);
  return block && block->IsWater();
}

}  // namespace

// ---- Making a path ----

bool PathNavigate::CanNavigate() const {
  return _mob.IsGrounded || (CanSwim && (_mob.IsInWater || _mob.HandleLavaMovement()));
}

PathEntity PathNavigate::PathTo(Vector3 goal) const {
  const float half = _mob.Width() * 0.5f;
  // The cell is that of the lowest corner in x and z: a mob 2 wide with its goal at 5.5 gets cell
  // 4.
  return {Vector3i(glm::floor(goal - Vector3(half, 0, half)))};
}

// In the middle of as many blocks as the mob is wide.
Vector3 PathNavigate::TargetOf(const PathEntity& path) const {
  const float half = (_mob.Width() + 1) * 0.5f;
  return path.ExactEnd.value_or(Vector3(path.FinalPathPoint) + Vector3(half, 0, half));
}

std::optional<PathEntity> PathNavigate::GetPathToXYZ(Vector3 goal) const {
  if (!CanNavigate()) return std::nullopt;
  // The middle of the goal's block in x and z: 5.2 becomes 5.5, and -3.7 becomes -3.5.
  return PathTo({std::floor(goal.x) + 0.5f, std::trunc(goal.y), std::floor(goal.z) + 0.5f});
}

std::optional<PathEntity> PathNavigate::GetPathToEntityLiving(const LivingEntity& target) const {
  if (!CanNavigate()) return std::nullopt;
  return PathTo(target.NextPosition());
}

std::optional<PathEntity> PathNavigate::GetPathToTouch(const LivingEntity& target) const {
  std::optional<PathEntity> path = GetPathToEntityLiving(target);
  if (path) path->ExactEnd = Vector3(target.NextPosition().x, path->FinalPathPoint.y, target.NextPosition().z);
  return path;
}

bool PathNavigate::TryMoveToXYZ(Vector3 goal, float speed) {
  return SetPath(GetPathToXYZ(goal), speed);
}

bool PathNavigate::TryMoveToEntityLiving(const LivingEntity& target, float speed) {
  const std::optional<PathEntity> path = GetPathToEntityLiving(target);
  // Unlike in TryMoveToXYZ, a failure here leaves the current path in place, as SetPath would
  // clear it for an empty one.
  return path && SetPath(path, speed);
}

bool PathNavigate::SetPath(std::optional<PathEntity> path, float speed) {
  // A path to the same cell is kept, along with its IsFinished. An empty one clears _path and
  // returns, so path is read below only when it holds something.
  if (!path || !_path || path->FinalPathPoint != _path->FinalPathPoint) _path = path;
  if (!_path) return false;
  _path->ExactEnd = path->ExactEnd;
  if (IsAvoidSun) {
    const Map& map = *Map::Instance();
    Vector3i own = _mob.Position3i();
    own.y = static_cast<int>(_mob.BoundingBox.MinY + 0.5f);
    // For a mob in the shade, a path that ends under the open sky is finished at once, though
    // SetPath still returns true. One already in the sun may go.
    if (!map.CanBlockSeeTheSky(own) && map.CanBlockSeeTheSky(MapCell(_path->FinalPathPoint))) _path->IsFinished = true;
  }
  _speed = speed;
  // Each path taken on starts the check for being stuck afresh.
  _lastPosCheck = EntityPosition();
  _ticksAtLastPos = _totalTicks;
  return true;
}

void PathNavigate::ClearPathEntity() {
  _path.reset();
  _mob.MoveHelper().Stop();
}

// ---- Going along it ----

void PathNavigate::OnUpdateNavigation() {
  ++_totalTicks;
  if (NoPath()) return;
  if (CanNavigate()) Follow();
  // Follow may have finished or dropped the path, and TargetOf needs one.
  if (NoPath()) return;
  const Vector3 target = TargetOf(*_path);
  if (target != Vector3(0)) _mob.MoveHelper().SetMoveTo(target, _speed);
}

void PathNavigate::Follow() {
  constexpr int kTicksBetweenChecks = 100;
  constexpr float kLeastProgress = 1.5f;
  const Vector3 position = EntityPosition();
  const bool isAtHeight = _path->FinalPathPoint.y == static_cast<int>(position.y);
  if (isAtHeight && glm::distance(position, TargetOf(*_path)) < _mob.Width()) _path->IsFinished = true;

  if (_totalTicks - _ticksAtLastPos <= kTicksBetweenChecks) return;
  // Less than 1.5 blocks from where it was over 100 ticks ago counts as stuck.
  if (glm::distance(position, _lastPosCheck) < kLeastProgress) ClearPathEntity();
  _lastPosCheck = position;
  _ticksAtLastPos = _totalTicks;
}

Vector3 PathNavigate::EntityPosition() const {
  const Vector3 feet = _mob.NextPosition();
  return {feet.x, static_cast<float>(PathableY()), feet.z};
}

// Where it stands, or the surface of the water that it swims in.
int PathNavigate::PathableY() const {
  constexpr int kDeepest = 16;
  const float bottom = _mob.BoundingBox.MinY;
  if (!_mob.IsInWater || !CanSwim) return static_cast<int>(bottom + 0.5f);
  const int y = static_cast<int>(bottom);
  Vector3i cell = _mob.Position3i();
  if (!IsWater(cell)) return y;
  // Climbs to the first cell that is not water: with its bottom at 10.3 and water up to cell 12 it
  // gives 13. If all 16 cells above are water, the height of the bottom is used.
  for (cell.y = y + 1; cell.y <= y + kDeepest; ++cell.y) {
    if (!IsWater(cell)) return cell.y;
  }
  return y;
}
