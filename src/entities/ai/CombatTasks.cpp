/*
 * Holds the tasks with which mobs fight: hitting at close range, shooting, leaping, a creeper's
 * fuse and breaking doors. Where ShouldExecute is defined here, it also stores what it found, such
 * as a target, a path, a direction or a door, and the later steps work with that, so it has to run
 * before them. Time is measured by counters that move once per UpdateTask. ResetTask gives up
 * paths and targets, and stops the swelling of a creeper.
 */
#include "entities/ai/CombatTasks.h"

#include <cmath>

#include "engine/Errors.h"
#include "engine/Random.h"
#include "entities/ai/Surroundings.h"
#include "entities/mobs/Creeper.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/Doors.h"

using Surroundings::IsAlive;

// ---- Hand to hand ----

bool EntityAiAttackOnCollide::ShouldExecute() {
  LivingEntity* target = _attacker.AttackTarget();
  // Types are compared by address, so only that very type matches; without a _targetType any
  // living target will do.
  if (!IsAlive(target) || (_targetType && &target->Type() != _targetType)) return false;
  _target = target;
  _path = _attacker.PathNavigate().GetPathToTouch(*target);
  return _path.has_value();
}

void EntityAiAttackOnCollide::StartExecuting() {
  _attacker.PathNavigate().SetPath(_path, _speed);
  // At zero, the first update already searches for a fresh path.
  _ticksToRenew = 0;
}

bool EntityAiAttackOnCollide::ContinueExecuting() {
  // The attacker needs some target, but the one that must be alive is the one chosen at the start.
  // A change of target in between does not redirect the task.
  if (!_attacker.AttackTarget() || !IsAlive(_target.Get())) return false;
  return _chase == Chase::ToTheEnd || !_attacker.PathNavigate().NoPath();
}

void EntityAiAttackOnCollide::UpdateTask() {
  constexpr float kReach = 0.5f;
  constexpr int kTicksBetweenAttacks = 20;
  if (!_target) return;
  if (--_ticksToRenew <= 0) {
    _ticksToRenew = Random::Int(4, 11);
    _path = _attacker.PathNavigate().GetPathToTouch(*_target);
    // When no new path is found, the navigator keeps following the one it has.
    if (_path) _attacker.PathNavigate().SetPath(_path, _speed);
  }
  if (_ticksToAttack > 0) --_ticksToAttack;
  // The wait runs down out of reach too and then stays at 0, so the first touch after it hits at
  // once. With steady contact, hits fall on updates 1, 21 and 41.
  if (_ticksToAttack > 0 || !_attacker.BoundingBox.IntersectWith(_target->BoundingBox.Expand(kReach, kReach, kReach)))
    return;
  _ticksToAttack = kTicksBetweenAttacks;
  _attacker.AttackEntityAsMob(*_target);
}

void EntityAiAttackOnCollide::ResetTask() {
  // _ticksToAttack is left as it is, so stopping and starting again does not shorten the wait
  // between hits.
  _target = nullptr;
  _attacker.PathNavigate().ClearPathEntity();
}

// ---- From afar ----

EntityAiArrowAttack::EntityAiArrowAttack(Mob& mob, float speed, int minTicks, int maxTicks, float distance)
    : EntityAIBase(Walks | Looks),
      _mob(mob),
      _shooter(dynamic_cast<IRangedAttackMob*>(&mob)),
      _speed(speed),
      _minTicks(minTicks),
      _maxTicks(maxTicks),
      _distance(distance) {
  // This check lets UpdateTask use _shooter without testing it.
  if (!_shooter) throw ArgumentError("mob", "ArrowAttackGoal requires Mob implements RangedAttackMob");
}

bool EntityAiArrowAttack::ShouldExecute() {
  if (!IsAlive(_mob.AttackTarget())) return false;
  _target = _mob.AttackTarget();
  return true;
}

bool EntityAiArrowAttack::ContinueExecuting() {
  // Asking ShouldExecute again also takes over a new target. Once there is no living one, the task
  // lasts until the path is done.
  return ShouldExecute() || !_mob.PathNavigate().NoPath();
}

void EntityAiArrowAttack::UpdateTask() {
  constexpr int kTicksToHalt = 20;
  if (!_target) return;
  const Vector3 feet(_target->Position().x, _target->BoundingBox.MinY, _target->Position().z);
  const float distance = std::sqrt(_mob.GetDistanceSqr(feet));
  const bool isInRange = distance <= _distance;
  // Counts from the start of the task, not from coming into range: a mob in range keeps walking
  // during the first 19 updates and halts from the 20th on.
  ++_ticks;
  if (!isInRange) {
    _mob.SpeedModifier = 2;
    _mob.PathNavigate().TryMoveToEntityLiving(*_target, _speed);
  } else if (_ticks >= kTicksToHalt) {
    _mob.SpeedModifier = 1;
    _mob.PathNavigate().ClearPathEntity();
  }

  // Goes on below zero, which means that no shot is due. Reaching 0 out of range skips the shot,
  // and the next update, at -1, only sets a new wait.
  if (--_ticksToShot > 0 || (_ticksToShot == 0 && !isInRange)) return;
  if (_ticksToShot == 0) _shooter->AttackEntityWithRangedAttack(*_target);
  // The wait grows with distance: with 20 to 60 ticks and a range of 10, a target at 5 gives 20 +
  // 0.5 * 40 = 40. Beyond the range it exceeds the maximum.
  _ticksToShot = _minTicks + static_cast<int>(distance / _distance * static_cast<float>(_maxTicks - _minTicks));
}

void EntityAiArrowAttack::ResetTask() {
  _mob.SpeedModifier = 1;
  _target = nullptr;
  _ticks = 0;
  // Makes the next start begin with a wait instead of a shot.
  _ticksToShot = -1;
}

// ---- Leaping ----

bool EntityAiLeapAtTarget::ShouldExecute() {
  const LivingEntity* target = _leaper.AttackTarget();
  if (!target) return false;
  _way = target->Position() - _leaper.Position();
  const float distance = glm::dot(_way, _way);
  // Compares squares, so the target has to be two to four blocks away: at three, 9 lies between 4
  // and 16. The random draw comes last and happens only when all else fits.
  return distance >= 2 * 2 && distance <= 4 * 4 && _leaper.IsGrounded && Random::Int(0, 5) == 0;
}

// At a target right above or below, it only jumps.
void EntityAiLeapAtTarget::StartExecuting() {
  constexpr float kAhead = 0.5f * 0.8f, kMomentum = 0.2f;
  const Vector3 ahead = Normalized({_way.x, 0, _way.z});
  // Adds to the motion it has: 0.1 along the way becomes 0.1 + 0.4 + 0.02 = 0.52.
  if (ahead != Vector3(0)) _leaper.Motion += ahead * kAhead + _leaper.Motion * kMomentum;
  // Set last, because it replaces whatever the vertical motion was.
  _leaper.Motion.y = _upwards;
}

bool EntityAiLeapAtTarget::ContinueExecuting() {
  return !_leaper.IsGrounded;
}

// ---- The fuse ----

bool EntityAICreeperExplosion::IsTargetWithin(int distanceSquared) const {
  const LivingEntity* target = _creeper.AttackTarget();
  // Measured between the cells of the last tick, not between the positions shown.
  return IsAlive(target) && _creeper.Position3i().DistanceSquared(target->Position3i()) <= distanceSquared;
}

void EntityAICreeperExplosion::StartExecuting() {
  _creeper.PathNavigate().ClearPathEntity();
  _ticks = 40;
}

void EntityAICreeperExplosion::UpdateTask() {
  constexpr int kTicksOfSwelling = 25;
  --_ticks;
  // From 40, swelling starts on the 15th update and the explosion comes on the 40th. A reset
  // before that stops the swelling, and the next start counts from 40 again.
  if (_ticks == kTicksOfSwelling) _creeper.StartSwelling();
  if (_ticks == 0) _creeper.Explode();
}

void EntityAICreeperExplosion::ResetTask() {
  _creeper.StopSwelling();
  _creeper.PathNavigate().ClearPathEntity();
}

// ---- Doors ----

namespace {

constexpr int kTicksToBreakDoor = 240;

bool IsWoodenDoor(Vector3i cell) {
  // The id alone does not tell whether the door is shut; IsClosedWoodenDoor asks for that
  // separately.
  return Map::Instance()->GetBlockData(cell).Id() == BlockSet::CLOSED_WOOD_DOOR_ID;
}

bool IsClosedWoodenDoor(Vector3i cell) {
  return IsWoodenDoor(cell) && !DoorBlock::IsDoorOpen(*Map::Instance(), cell);
}

// A door stands at an edge of its cell: who leans on it may stand in that cell or in the next one.
std::optional<Vector3i> DoorTouchedBy(const Mob& mob) {
  constexpr float kTouching = 0.05f;
  const AABB body = mob.BoundingBox.Expand(kTouching, 0, kTouching);
  for (float x : {body.MinX, body.MaxX}) {
    for (float z : {body.MinZ, body.MaxZ}) {
      const Vector3i cell = Vector3i::Scene2MapPosition({x, body.MinY + 0.5f, z});
      if (IsClosedWoodenDoor(cell)) return cell;
    }
  }
  return std::nullopt;
}

}  // namespace

bool EntityAiBreakDoor::ShouldExecute() {
  const PathNavigate& navigation = _mob.PathNavigate();
  // NoPath has to be ruled out before FindDoor, which reads the end of the current path without a
  // check.
  if (!_mob.IsCollidedHorizontally || navigation.NoPath() || !navigation.CanPassClosedWoodenDoors) return false;
  const std::optional<Vector3i> door = FindDoor();
  _door = door.value_or(_door);
  // FindDoor may return an open door, so this is asked once more.
  return door && IsClosedWoodenDoor(*door);
}

// At the end of its way when that is near, else where it stands.
std::optional<Vector3i> EntityAiBreakDoor::FindDoor() const {
  constexpr float kNear = 1.5f * 1.5f;
  const Vector3 own = _mob.Position();
  const Vector3i goal = _mob.PathNavigate().CurrentPath()->FinalPathPoint;
  // The map's x runs against the scene's, and the door is sought one cell above the path point: a
  // goal of (5, 64, 7) gives the cell (-5, 65, 7).
  const Vector3i atGoal(-goal.x, goal.y + 1, goal.z), here(glm::floor(Vector3(-own.x, own.y + 1, own.z)));
  // Uses the mob's own height for the goal, so only the distance along the ground counts, up to
  // 1.5 blocks.
  if (_mob.GetDistanceSqr({goal.x, own.y, goal.z}) <= kNear && IsWoodenDoor(atGoal)) return atGoal;
  return IsWoodenDoor(here) ? here : DoorTouchedBy(_mob);
}

bool EntityAiBreakDoor::ContinueExecuting() {
  constexpr float kReach = 2 * 2;
  // Ends when the door is opened or gone, or when the mob is two blocks or more away from it.
  return _breakingTime <= kTicksToBreakDoor && IsClosedWoodenDoor(_door) &&
         _mob.GetDistanceSqr(Vector3i::Map2ScenePosition(_door)) < kReach;
}

void EntityAiBreakDoor::UpdateTask() {
  Map& map = *Map::Instance();
  // The equality lets the break happen on a single update, the 240th. The door is looked up again,
  // since the block there may have changed by then.
  if (++_breakingTime == kTicksToBreakDoor && IsWoodenDoor(_door)) map.GetBlock(_door)->BreakBlock(map, _door);
}
