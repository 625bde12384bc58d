// What animals do among themselves and with the player.
#pragma once

#include "engine/Handle.h"
#include "engine/Maths.h"
#include "engine/scene/Routine.h"
#include "entities/ai/EntityAIBase.h"

class AnimalEntity;
class Mob;
class TameableEntity;

// A young one keeps near the nearest adult, of whatever kind.
class EntityAiFollowParent : public EntityAIBase {
 public:
  EntityAiFollowParent(AnimalEntity& young, float speed) : _young(young), _speed(speed) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override { _ticksToRenew = 0; }
  void UpdateTask() override;

 private:
  AnimalEntity& _young;
  float _speed;
  Handle<AnimalEntity> _parent;
  int _ticksToRenew = 0;
};

// A pet sets off when its owner is so far away, and stops so near. Left far behind, it appears beside its owner.
class EntityAIFollowOwner : public EntityAIBase {
 public:
  EntityAIFollowOwner(TameableEntity& pet, float setsOffAt, float stopsAt)
      : EntityAIBase(Walks | Looks), _pet(pet), _setsOffAt(setsOffAt), _stopsAt(stopsAt) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override { _ticksToRenew = 0; }
  void UpdateTask() override;

 private:
  void Teleport();

  TameableEntity& _pet;
  float _setsOffAt, _stopsAt;
  int _ticksToRenew = 0;
};

// A pet sits when it was told to, unless its owner is in a fight nearby.
class EntityAISit : public EntityAIBase {
 public:
  explicit EntityAISit(TameableEntity& pet) : EntityAIBase(Walks | Jumps), _pet(pet) {}
  bool ShouldExecute() override;
  void StartExecuting() override;
  void ResetTask() override;

 private:
  TameableEntity& _pet;
};

// Follows the player who holds its food. Once disappointed, it is not lured for 15 seconds.
class EntityAiTempt : public EntityAIBase {
 public:
  enum class Nerves { Calm, ScaredByMovement };
  EntityAiTempt(AnimalEntity& animal, float speed, Nerves nerves)
      : EntityAIBase(Walks | Looks), _animal(animal), _speed(speed), _nerves(nerves) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  AnimalEntity& _animal;
  float _speed;
  Nerves _nerves;
  Vector3 _playerWas{0};
  int _delayTemptCounter = 0;
};

// Begs while the player holds a bone nearby: the task only keeps other tasks from turning its head.
class EntityAIBeg : public EntityAIBase {
 public:
  EntityAIBeg(Mob& mob, float distance) : EntityAIBase(Looks), _mob(mob), _distance(distance) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override { return ShouldExecute() && _ticks >= 0; }
  void StartExecuting() override;
  void UpdateTask() override { --_ticks; }

 private:
  Mob& _mob;
  float _distance;
  int _ticks = 0;
};

// Walks to another one in love. When they are together after three seconds, they have a child.
class EntityAiMate : public EntityAIBase {
 public:
  EntityAiMate(AnimalEntity& animal, float speed) : _animal(animal), _speed(speed) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  void SpawnBaby();

  AnimalEntity& _animal;
  float _speed;
  Handle<AnimalEntity> _mate;
  int _spawnBabyDelay = 0;
};

// Plays its eating animation on grass. The grass is gone only where that animation has a clip "EatEnd".
class EntityAiEatGrass : public EntityAIBase {
 public:
  explicit EntityAiEatGrass(Mob& mob) : EntityAIBase(Walks | Looks | Jumps), _mob(mob) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void ResetTask() override;

 private:
  static Routine Eat(Mob& mob);

  Mob& _mob;
  RoutineHandle _eating;
};
