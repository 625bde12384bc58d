/*
 * Steers a mob through its PathNavigate. For the walking kinds ShouldExecute stores what FindGoal
 * returns in _goal, StartExecuting hands it to the navigation, and the walk is over once there is
 * no path; panic goes by a timer instead. Several tasks change the mob while they run, its
 * SpeedModifier, MoveSpeed or IsAvoidSun, and rely on ResetTask to change it back, whether they
 * end or are pushed aside.
 */
#include "entities/ai/MovementTasks.h"

#include <fmt/format.h>

#include "core/TimeController.h"
#include "core/log/SLogger.h"
#include "core/maths/Vector3Extension.h"
#include "engine/Random.h"
#include "entities/ai/RandomPositionGenerator.h"
#include "entities/ai/Surroundings.h"
#include "entities/mobs/Mob.h"
#include "world/Map.h"

namespace {

constexpr float kHurry = 2;      // how much faster its legs move
constexpr float kFlight = 1.4f;  // how much faster it gets away

std::optional<Vector3> FindRefuge(const Mob& mob, const Entity& threat) {
  constexpr int kWidth = 9, kHeight = 4;
  return RandomPositionGenerator::FindRandomTargetBlockAwayFrom(mob, kWidth, kHeight, threat.Position());
}

std::string TextOf(Vector3 point) {
  return fmt::format("({:.1f}, {:.1f}, {:.1f})", point.x, point.y, point.z);
}

}  // namespace

// ---- Swimming ----

EntityAiSwimming::EntityAiSwimming(Mob& mob) : EntityAIBase(Jumps), _mob(mob) {
  // Set for good, not just while the task runs: the navigation may then make paths in water, where
  // the mob is not grounded.
  mob.PathNavigate().CanSwim = true;
}

bool EntityAiSwimming::ShouldExecute() {
  return _mob.IsInWater;
}

void EntityAiSwimming::UpdateTask() {
  constexpr float kChance = 0.8f;
  if (Random::Float() < kChance) _mob.DoJump();
}

// ---- Walking somewhere ----

bool EntityAiWalk::ShouldExecute() {
  const std::optional<Vector3> goal = FindGoal();
  // Without a new goal the old one stays. Each call may draw another goal, so ContinueExecuting
  // must not fall back on ShouldExecute as in the base class.
  _goal = goal.value_or(_goal);
  return goal.has_value();
}

void EntityAiWalk::StartExecuting() {
  _mob.PathNavigate().TryMoveToXYZ(_goal, _speed);
}

bool EntityAiWalk::ContinueExecuting() {
  return !_mob.PathNavigate().NoPath();
}

// ---- Wandering ----

std::optional<Vector3> EntityAiWander::FindGoal() {
  constexpr int kOneIn = 80, kWidth = 10, kHeight = 7;
  // Asked on every third tick, it sets out about once in 240 ticks.
  if (Random::Int(0, kOneIn) != 0) return std::nullopt;
  return RandomPositionGenerator::FindRandomTarget(_mob, kWidth, kHeight);
}

void EntityAiWander::StartExecuting() {
  SLogger::Log(LogComponents::Mobs, [&] { return "Start AIWander: (" + _mob.Object().Name() + "): " + TextOf(_goal); });
  EntityAiWalk::StartExecuting();
  _lastPosition = _mob.Position();
}

// Gives up when something holds it.
void EntityAiWander::UpdateTask() {
  constexpr int kTicksBetweenChecks = 10;
  constexpr float kStandingStill = 0.01f;
  if (++_ticks % kTicksBetweenChecks != 0) return;
  // Without a path ContinueExecuting is false, which ends the walk on the next tick.
  if (Vector3Extension::EqualToByPrecision(_mob.Position(), _lastPosition, kStandingStill))
    _mob.PathNavigate().ClearPathEntity();
  _lastPosition = _mob.Position();
}

std::optional<Vector3> EntityAiMoveTowardsRestriction::FindGoal() {
  constexpr int kWidth = 16, kHeight = 7;
  return RandomPositionGenerator::FindRandomTargetBlockTowards(_mob, kWidth, kHeight, Vector3(0));
}

// ---- Panic ----

std::optional<Vector3> EntityAiPanic::FindGoal() {
  const LivingEntity* attacker = _mob.RevengeTarget();
  return attacker ? FindRefuge(_mob, *attacker) : std::nullopt;
}

void EntityAiPanic::StartExecuting() {
  _panicTimer = 100;
  _mob.SpeedModifier = kHurry;
  EntityAiWalk::StartExecuting();
}

void EntityAiPanic::UpdateTask() {
  --_panicTimer;
  // When the path ends before the time is up, another refuge is chosen from where the attacker is
  // now. The base StartExecuting is called because its own would set the timer back to 100, and
  // the panic might not end.
  if (_mob.PathNavigate().NoPath() && ShouldExecute()) EntityAiWalk::StartExecuting();
}

void EntityAiPanic::ResetTask() {
  _mob.SpeedModifier = 1;
}

// ---- The sun ----

std::optional<Vector3> EntityAiFleeSun::FindGoal() {
  constexpr int kTries = 10, kWidth = 10, kHeight = 3;
  const Map& map = *Map::Instance();
  if (!TimeController::IsDay() || !map.CanBlockSeeTheSky(Vector3i::Scene2MapPosition(_mob.Position())))
    return std::nullopt;
  for (int i = 0; i < kTries; ++i) {
    const int x = Random::Int(-kWidth, kWidth), y = Random::Int(-kHeight, kHeight), z = Random::Int(-kWidth, kWidth);
    const Vector3i cell = _mob.Position3i() + Vector3i(x, y, z);
    // The cell is in map coordinates and goals are in the scene, hence the conversion. After ten
    // misses the task does not begin, and tries again when next asked.
    if (!map.CanBlockSeeTheSky(cell) && _mob.GetBlockPathWeight(cell) < 0) return Vector3i::Map2ScenePosition(cell);
  }
  return std::nullopt;
}

void EntityAiFleeSun::StartExecuting() {
  SLogger::Log(LogComponents::Mobs,
               [&] { return "Start EntityAiFleeSun: " + _mob.Object().Name() + " pos: " + TextOf(_goal); });
  _mob.SpeedModifier = kHurry;
  EntityAiWalk::StartExecuting();
}

void EntityAiFleeSun::ResetTask() {
  _mob.SpeedModifier = 1;
}

bool EntityAiRestrictSun::ShouldExecute() {
  return TimeController::IsDay();
}

void EntityAiRestrictSun::StartExecuting() {
  // SetPath reads this flag, so it affects paths set from now on. The task has no mutex bits and
  // thus runs beside those that walk.
  _mob.PathNavigate().IsAvoidSun = true;
}

void EntityAiRestrictSun::ResetTask() {
  _mob.PathNavigate().IsAvoidSun = false;
}

// ---- Keeping away ----

bool EntityAIAvoidEntity::ShouldExecute() {
  const LivingEntity* threat = Surroundings::FindClosest(_mob, _threat, _distance);
  if (!threat) return false;
  const float now = threat->GetDistanceSqrToEntity(_mob);
  if (now > _distance * _distance) return false;
  const std::optional<Vector3> refuge = FindRefuge(_mob, *threat);
  // Distances are squared. A refuge nearer to the threat than the mob is now is refused: with the
  // threat 4 blocks away (16), one 3 blocks from it (9) will not do.
  if (!refuge || threat->GetDistanceSqr(*refuge) < now) return false;
  // Empty when the mob cannot navigate just now, as in mid-air; the task then begins all the same
  // and ends on the next tick.
  _path = _mob.PathNavigate().GetPathToXYZ(*refuge);
  return true;
}

void EntityAIAvoidEntity::StartExecuting() {
  // ResetTask divides by the same factor, so the two must come in pairs: 0.25 becomes 0.35 and
  // then 0.25 again.
  _mob.MoveSpeed *= kFlight;
  _mob.PathNavigate().SetPath(_path, _mob.MoveSpeed);
}

bool EntityAIAvoidEntity::ContinueExecuting() {
  return !_mob.PathNavigate().NoPath();
}

void EntityAIAvoidEntity::ResetTask() {
  _mob.MoveSpeed /= kFlight;
}
