#include "entities/ai/MovementTasks.h"

#include "core/maths/Vector3Extension.h"
#include "engine/Random.h"
#include "entities/ai/RandomPositionGenerator.h"
#include "entities/mobs/Mob.h"

// ---- Swimming ----

EntityAiSwimming::EntityAiSwimming(Mob& mob) : EntityAIBase(4), _mob(mob) {
  mob.PathNavigate().CanSwim = true;
}

bool EntityAiSwimming::ShouldExecute() {
  return _mob.IsInWater;
}

void EntityAiSwimming::UpdateTask() {
  constexpr float kChance = 0.8f;
  if (Random::Float() < kChance) _mob.DoJump();
}

// ---- Wandering ----

bool EntityAiWander::ShouldExecute() {
  constexpr int kOneIn = 80, kWidth = 10, kHeight = 7;
  if (Random::Int(0, kOneIn) != 0) return false;
  const auto goal = RandomPositionGenerator::FindRandomTarget(_mob, kWidth, kHeight);
  _goal = goal.value_or(_goal);
  return goal.has_value();
}

void EntityAiWander::StartExecuting() {
  _mob.PathNavigate().TryMoveToXYZ(_goal, _speed);
  _lastPosition = _mob.Position();
}

bool EntityAiWander::ContinueExecuting() {
  return !_mob.PathNavigate().NoPath();
}

// Gives up when something holds it.
void EntityAiWander::UpdateTask() {
  constexpr int kTicksBetweenChecks = 10;
  constexpr float kStandingStill = 0.01f;
  if (++_ticks % kTicksBetweenChecks != 0) return;
  if (Vector3Extension::EqualToByPrecision(_mob.Position(), _lastPosition, kStandingStill))
    _mob.PathNavigate().ClearPathEntity();
  _lastPosition = _mob.Position();
}
