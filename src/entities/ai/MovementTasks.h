// What moves a mob about when nobody asks it to.
#pragma once

#include "engine/Maths.h"
#include "entities/ai/EntityAIBase.h"

class Mob;

// Keeps it afloat.
class EntityAiSwimming : public EntityAIBase {
 public:
  explicit EntityAiSwimming(Mob& mob);
  bool ShouldExecute() override;
  void UpdateTask() override;

 private:
  Mob& _mob;
};

// Walks to some place nearby, now and then.
class EntityAiWander : public EntityAIBase {
 public:
  EntityAiWander(Mob& mob, float speed) : EntityAIBase(1), _mob(mob), _speed(speed) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void UpdateTask() override;

 private:
  Mob& _mob;
  float _speed;
  Vector3 _goal{0}, _lastPosition{0};
  int _ticks = 0;
};
