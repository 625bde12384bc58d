#include "entities/ai/LookTasks.h"

#include "engine/Random.h"
#include "engine/Time.h"
#include "entities/mobs/Mob.h"

bool EntityAiLookIdle::ShouldExecute() {
  constexpr float kChance = 0.02f;
  return Random::Float() < kChance;
}

void EntityAiLookIdle::StartExecuting() {
  _mob.PlayIdleSound();
  if (!ContinueExecuting()) _endsAt = Time::Seconds() + static_cast<double>(_mob.PlayIdleAnimation());
}

bool EntityAiLookIdle::ContinueExecuting() {
  return Time::Seconds() < _endsAt;
}
