/*
 * Two idle behaviours that begin by chance. Watching picks its target in ShouldExecute and turns
 * the head to it on each tick, until the time runs out or the target dies or leaves the distance.
 * Idling plays a sound and lasts as long as its animation.
 */
#include "entities/ai/LookTasks.h"

#include "core/log/SLogger.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "entities/ai/Surroundings.h"
#include "entities/mobs/Mob.h"

namespace {

constexpr float kChance = 0.02f;  // to begin, each time that it is asked

}  // namespace

// ---- Watching ----

bool EntityAiWatchClosest::ShouldExecute() {
  // The draw comes first, so about 98 of 100 asks are spared the search.
  if (Random::Float() >= kChance) return false;
  LivingEntity* closest = Surroundings::FindClosest(_mob, _watched, _distance);
  if (!closest || _mob.GetDistanceSqrToEntity(*closest) >= _distance * _distance || IsBehind(*closest)) return false;
  _closest = closest;
  return true;
}

bool EntityAiWatchClosest::IsBehind(const LivingEntity& other) const {
  // A negative dot product means more than 90 degrees off the way the mob faces; without a Head
  // nobody counts as behind.
  return _mob.Head && glm::dot(other.Position() - _mob.Head->Position(), _mob.Facing() * Vector3(0, 0, 1)) < 0;
}

void EntityAiWatchClosest::StartExecuting() {
  SLogger::Log(LogComponents::Mobs, [&] { return "Start EntityAiWatchClosest: " + _mob.Object().Name(); });
  _lookTime = Random::Int(100, 140);
}

bool EntityAiWatchClosest::ContinueExecuting() {
  return Surroundings::IsAlive(_closest.Get()) && _mob.GetDistanceSqrToEntity(*_closest) <= _distance * _distance &&
         _lookTime > 0;
}

void EntityAiWatchClosest::UpdateTask() {
  --_lookTime;
  if (_closest) _mob.HeadTurner().LookAt(_closest->Position());
}

void EntityAiWatchClosest::ResetTask() {
  _mob.HeadTurner().LookAhead();
  _closest = nullptr;
}

// ---- Idling ----

bool EntityAiLookIdle::ShouldExecute() {
  return Random::Float() < kChance;
}

void EntityAiLookIdle::StartExecuting() {
  SLogger::Log(LogComponents::Mobs, [&] { return "Start idle ai task: " + _mob.Object().Name(); });
  _mob.PlayIdleSound();
  // _endsAt outlives a task that was pushed aside, so an animation still under way is not started
  // anew.
  if (!ContinueExecuting()) _endsAt = Time::Seconds() + static_cast<double>(_mob.PlayIdleAnimation());
}

bool EntityAiLookIdle::ContinueExecuting() {
  return Time::Seconds() < _endsAt;
}
