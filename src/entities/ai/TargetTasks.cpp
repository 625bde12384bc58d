#include "entities/ai/TargetTasks.h"

#include "engine/Random.h"
#include "entities/ai/Surroundings.h"
#include "entities/mobs/TameableEntity.h"
#include "entities/models/ModelBase.h"

using Surroundings::IsAlive;

// ---- Taking, keeping and dropping a target ----

bool EntityAiTarget::ShouldExecute() {
  _target = FindTarget();
  return static_cast<bool>(_target);
}

void EntityAiTarget::StartExecuting() {
  _owner.SetAttackTarget(_target.Get());
}

bool EntityAiTarget::ContinueExecuting() {
  const LivingEntity* target = _owner.AttackTarget();
  return IsAlive(target) && _owner.GetDistanceSqrToEntity(*target) <= _distance * _distance;
}

void EntityAiTarget::ResetTask() {
  _owner.SetAttackTarget(nullptr);
}

bool EntityAiTarget::IsSuitableTarget(const LivingEntity* target) const {
  if (!IsAlive(target) || target == &_owner) return false;
  if (!TameableEntity::IsPet(_owner)) return true;
  return !TameableEntity::IsPet(*target) && target != static_cast<const TameableEntity&>(_owner).MobOwner();
}

// ---- Revenge ----

LivingEntity* EntityAiHurtByTarget::FindTarget() {
  return IsSuitableTarget(_owner.RevengeTarget()) ? _owner.RevengeTarget() : nullptr;
}

void EntityAiHurtByTarget::StartExecuting() {
  constexpr float kAboveAndBelow = 10;
  EntityAiTarget::StartExecuting();
  if (_help == Help::None) return;
  for (Entity* entity : Surroundings::Of(_owner, _owner.Type(), {_distance, kAboveAndBelow, _distance})) {
    auto& other = static_cast<Mob&>(*entity);
    const bool isFree = !TameableEntity::IsPet(other) && !other.AttackTarget();
    if (isFree && &other != _target.Get()) other.SetAttackTarget(_target.Get());
  }
}

bool EntityAiHurtByTarget::ContinueExecuting() {
  return _owner.RevengeTarget() && _owner.RevengeTarget() != _target.Get();
}

// ---- Whoever is near ----

LivingEntity* EntityAiNearestAttackableTarget::FindTarget() {
  constexpr float kAboveAndBelow = 4;
  if (_chance > 0 && Random::Int(0, _chance) != 0) return nullptr;
  if (&_type == &EntityType::Player) {
    LivingEntity* player = LivingEntity::LocalPlayer.Get();
    const bool isNear = player && _owner.GetDistanceSqrToEntity(*player) < _distance * _distance;
    return isNear && !TameableEntity::IsPet(_owner) ? player : nullptr;
  }
  for (Entity* entity : Surroundings::Of(_owner, _type, {_distance, kAboveAndBelow, _distance})) {
    if (!entity->Type().Is(EntityType::Living)) continue;
    auto* candidate = static_cast<LivingEntity*>(entity);
    if (IsSuitableTarget(candidate)) return candidate;
  }
  return nullptr;
}

bool EntityAiNearestAttackableTargetByLightLevel::IsDark() const {
  return _owner.Model().GetLight() <= _lightLevel;
}

LivingEntity* EntityAITargetNonTamed::FindTarget() {
  if (TameableEntity::IsPet(_owner)) return nullptr;
  LivingEntity* first = EntityAiNearestAttackableTarget::FindTarget();
  return first && first->Type().Is(_prey) ? first : nullptr;
}

// ---- For its owner ----

EntityAIOwnerHurtByTarget::EntityAIOwnerHurtByTarget(TameableEntity& pet, float distance)
    : EntityAiTarget(pet, distance), _pet(pet) {}

LivingEntity* EntityAIOwnerHurtByTarget::FindTarget() {
  LivingEntity* enemy = _pet.IsTamed() ? _pet.MobOwner()->RevengeTarget() : nullptr;
  return IsSuitableTarget(enemy) && _pet.ShouldAttackEntity(*enemy) ? enemy : nullptr;
}
