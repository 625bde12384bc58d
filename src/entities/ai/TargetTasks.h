// How a mob chooses whom to attack. These run in its TargetTasks, one at a time, and only set and clear its attack
// target. The mob need not be able to see the target.
#pragma once

#include "engine/Handle.h"
#include "entities/ai/EntityAIBase.h"

struct EntityType;
class LivingEntity;
class Mob;
class TameableEntity;

// Keeps a target while it lives and stays within the distance. Kinds say whom to take.
class EntityAiTarget : public EntityAIBase {
 public:
  EntityAiTarget(Mob& owner, float distance) : EntityAIBase(Aims), _owner(owner), _distance(distance) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void ResetTask() override;

 protected:
  virtual LivingEntity* FindTarget() = 0;  // none when there is nobody
  // Alive and somebody else; for a pet neither its owner nor another pet.
  bool IsSuitableTarget(const LivingEntity* target) const;

  Mob& _owner;
  float _distance;
  Handle<LivingEntity> _target;
};

// Revenge on whoever hurt the mob. The task ends at once and leaves the target, and begins again as long as the mob
// remembers.
class EntityAiHurtByTarget : public EntityAiTarget {
 public:
  enum class Help { None, CallsPack };  // of its kind, wild, and with nothing else to fight
  EntityAiHurtByTarget(Mob& owner, Help help) : EntityAiTarget(owner, 16), _help(help) {}
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void ResetTask() override {}

 private:
  LivingEntity* FindTarget() override;

  Help _help;
};

// The player, or the first suitable one of another type. With a chance above 0 it looks only one time in so many.
class EntityAiNearestAttackableTarget : public EntityAiTarget {
 public:
  EntityAiNearestAttackableTarget(Mob& owner, const EntityType* type, float distance, int chance = 0)
      : EntityAiTarget(owner, distance), _type(*type), _chance(chance) {}

 protected:
  LivingEntity* FindTarget() override;

 private:
  const EntityType& _type;
  int _chance;
};

// The same, as long as there is no more than so much light on its own body.
class EntityAiNearestAttackableTargetByLightLevel : public EntityAiNearestAttackableTarget {
 public:
  EntityAiNearestAttackableTargetByLightLevel(Mob& owner, const EntityType* type, float distance, int lightLevel)
      : EntityAiNearestAttackableTarget(owner, type, distance), _lightLevel(lightLevel) {}
  bool ShouldExecute() override { return IsDark() && EntityAiNearestAttackableTarget::ShouldExecute(); }
  bool ContinueExecuting() override { return IsDark() && EntityAiNearestAttackableTarget::ContinueExecuting(); }

 private:
  bool IsDark() const;

  int _lightLevel;
};

// A wild animal hunts: it looks at the first one of a type, and takes it when it is its prey.
class EntityAITargetNonTamed : public EntityAiNearestAttackableTarget {
 public:
  EntityAITargetNonTamed(Mob& owner, const EntityType* type, const EntityType* prey, float distance)
      : EntityAiNearestAttackableTarget(owner, type, distance), _prey(*prey) {}

 private:
  LivingEntity* FindTarget() override;

  const EntityType& _prey;
};

// A pet goes for whom its owner fights.
class EntityAIOwnerHurtByTarget : public EntityAiTarget {
 public:
  EntityAIOwnerHurtByTarget(TameableEntity& pet, float distance);

 private:
  LivingEntity* FindTarget() override;

  TameableEntity& _pet;
};

// While its owner fights, a pet keeps the target that it has.
class EntityAIOwnerHurtTarget : public EntityAIOwnerHurtByTarget {
 public:
  using EntityAIOwnerHurtByTarget::EntityAIOwnerHurtByTarget;
  void StartExecuting() override {}
};
