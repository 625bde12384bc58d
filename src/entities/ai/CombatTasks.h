// What a mob does to its attack target, which its target tasks choose.
#pragma once

#include <optional>

#include "core/maths/Vector3i.h"
#include "engine/Handle.h"
#include "entities/ai/EntityAIBase.h"
#include "entities/ai/PathNavigate.h"

class Creeper;
struct EntityType;
class LivingEntity;
class Mob;

// Runs after the target and hits it, once a second.
class EntityAiAttackOnCollide : public EntityAIBase {
 public:
  enum class Chase { WhileItHasAWay, ToTheEnd };
  // With a type, only targets of exactly that one.
  EntityAiAttackOnCollide(Mob& attacker, float speed, Chase chase, const EntityType* targetType = nullptr)
      : EntityAIBase(Walks | Looks), _attacker(attacker), _speed(speed), _chase(chase), _targetType(targetType) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  Mob& _attacker;
  float _speed;
  Chase _chase;
  const EntityType* _targetType;
  Handle<LivingEntity> _target;
  std::optional<PathEntity> _path;
  int _ticksToAttack = 0, _ticksToRenew = 0;
};

class IRangedAttackMob {
 public:
  virtual ~IRangedAttackMob() = default;
  virtual void AttackEntityWithRangedAttack(LivingEntity& target) = 0;
};

// Comes within the distance and shoots: every minTicks from close by, every maxTicks from that far.
class EntityAiArrowAttack : public EntityAIBase {
 public:
  // A mob that is no IRangedAttackMob is an ArgumentError.
  EntityAiArrowAttack(Mob& mob, float speed, int minTicks, int maxTicks, float distance);
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  Mob& _mob;
  IRangedAttackMob* _shooter;
  float _speed;
  int _minTicks, _maxTicks;
  float _distance;
  Handle<LivingEntity> _target;
  int _ticksToShot = -1;
  int _ticks = 0;
};

// Jumps at the target from two to four blocks away.
class EntityAiLeapAtTarget : public EntityAIBase {
 public:
  EntityAiLeapAtTarget(Mob& leaper, float upwards) : EntityAIBase(Walks | Jumps), _leaper(leaper), _upwards(upwards) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;

 private:
  Mob& _leaper;
  float _upwards;  // blocks a tick
  Vector3 _way{0};
};

// The fuse of a creeper: lit right beside the target, it burns for two seconds unless the target gets away.
class EntityAICreeperExplosion : public EntityAIBase {
 public:
  // Squared, between cells.
  static constexpr int StartExplosionRadius = 2, ResumeExplosionRadius = 35;

  explicit EntityAICreeperExplosion(Creeper& creeper) : EntityAIBase(Walks | Looks), _creeper(creeper) {}
  bool ShouldExecute() override { return IsTargetWithin(StartExplosionRadius); }
  bool ContinueExecuting() override { return IsTargetWithin(ResumeExplosionRadius) && _ticks >= 0; }
  void StartExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  bool IsTargetWithin(int distanceSquared) const;

  Creeper& _creeper;
  int _ticks = 0;
};

// Breaks a closed wooden door that it has run into, in twelve seconds.
class EntityAiBreakDoor : public EntityAIBase {
 public:
  explicit EntityAiBreakDoor(Mob& mob) : _mob(mob) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override { _breakingTime = 0; }
  void UpdateTask() override;

 private:
  std::optional<Vector3i> FindDoor() const;

  Mob& _mob;
  Vector3i _door;  // in the map
  int _breakingTime = 0;
};
