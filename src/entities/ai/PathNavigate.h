// Leads a mob to a place. It walks straight at its goal: what lies in between is up to its MoveEntityHelper.
//
//   if (mob.PathNavigate().TryMoveToXYZ(goal, speed)) ...
//   if (mob.PathNavigate().NoPath()) ...                   // there, stuck or told to stop
#pragma once

#include <optional>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"

class LivingEntity;
class Mob;

// A way, known by the block at its end. Its coordinates are the scene's, unlike those of the map.
struct PathEntity {
  Vector3i FinalPathPoint;
  bool IsFinished = false;
  std::optional<Vector3> ExactEnd = {};  // else the mob makes for the middle of the block
};

class PathNavigate {
 public:
  explicit PathNavigate(Mob& mob) : _mob(mob) {}

  // ---- What the mob is able and willing to do ----
  bool CanSwim = false;                   // finds its way in water and lava too
  bool CanPassClosedWoodenDoors = false;  // breaks them
  bool IsAvoidSun = false;                // never leaves the shade

  // ---- Going ----
  // False when it cannot set off now, as in the air. The first then also forgets where it was going.
  bool TryMoveToXYZ(Vector3 goal, float speed);
  bool TryMoveToEntityLiving(const LivingEntity& target, float speed);
  void ClearPathEntity();  // stops
  bool NoPath() const { return !_path || _path->IsFinished; }

  // ---- The same in two steps ----
  std::optional<PathEntity> GetPathToXYZ(Vector3 goal) const;
  std::optional<PathEntity> GetPathToEntityLiving(const LivingEntity& target) const;
  // To the very spot where the target stands. A mob stops a block short of its goal: a block short of the middle of the
  // target's block may be out of reach.
  std::optional<PathEntity> GetPathToTouch(const LivingEntity& target) const;
  // Goes on with the old one when both end at the same block.
  bool SetPath(std::optional<PathEntity> path, float speed);
  const std::optional<PathEntity>& CurrentPath() const { return _path; }

  // On each tick: tells the mob's move helper where to go.
  void OnUpdateNavigation();

 private:
  PathEntity PathTo(Vector3 goal) const;
  Vector3 TargetOf(const PathEntity& path) const;
  Vector3 EntityPosition() const;
  int PathableY() const;
  bool CanNavigate() const;
  void Follow();

  Mob& _mob;
  std::optional<PathEntity> _path;
  float _speed = 0;
  int _totalTicks = 0;
  // To notice that it is stuck.
  int _ticksAtLastPos = 0;
  Vector3 _lastPosCheck{0};
};
