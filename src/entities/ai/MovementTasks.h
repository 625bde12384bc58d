// The tasks that move a mob about: swimming, wandering, fleeing.
#pragma once

#include <optional>

#include "engine/Maths.h"
#include "entities/ai/EntityAIBase.h"
#include "entities/ai/PathNavigate.h"

struct EntityType;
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

// Walks to a goal, and ends with the walk. Kinds say where to.
class EntityAiWalk : public EntityAIBase {
 public:
  EntityAiWalk(Mob& mob, float speed) : EntityAIBase(Walks), _mob(mob), _speed(speed) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;

 protected:
  virtual std::optional<Vector3> FindGoal() = 0;  // none when it is not to go now

  Mob& _mob;
  Vector3 _goal{0};

 private:
  float _speed;
};

// To some place nearby, now and then.
class EntityAiWander : public EntityAiWalk {
 public:
  using EntityAiWalk::EntityAiWalk;
  void StartExecuting() override;
  void UpdateTask() override;

 private:
  std::optional<Vector3> FindGoal() override;

  Vector3 _lastPosition{0};
  int _ticks = 0;
};

// Away from who hurt it, for five seconds.
class EntityAiPanic : public EntityAiWalk {
 public:
  using EntityAiWalk::EntityAiWalk;
  bool ContinueExecuting() override { return _panicTimer > 0; }
  void StartExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  std::optional<Vector3> FindGoal() override;

  int _panicTimer = 0;
};

// Out of the sun and into the shade.
class EntityAiFleeSun : public EntityAiWalk {
 public:
  using EntityAiWalk::EntityAiWalk;
  void StartExecuting() override;
  void ResetTask() override;

 private:
  std::optional<Vector3> FindGoal() override;
};

// Towards the origin of the world, whenever it has nothing better to do.
class EntityAiMoveTowardsRestriction : public EntityAiWalk {
 public:
  using EntityAiWalk::EntityAiWalk;

 private:
  std::optional<Vector3> FindGoal() override;
};

// Keeps it in the shade by day.
class EntityAiRestrictSun : public EntityAIBase {
 public:
  explicit EntityAiRestrictSun(Mob& mob) : _mob(mob) {}
  bool ShouldExecute() override;
  void StartExecuting() override;
  void ResetTask() override;

 private:
  Mob& _mob;
};

// Runs from anybody of a type who comes that near.
class EntityAIAvoidEntity : public EntityAIBase {
 public:
  EntityAIAvoidEntity(Mob& mob, const EntityType* threat, float distance)
      : EntityAIBase(Walks), _mob(mob), _threat(*threat), _distance(distance) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void ResetTask() override;

 private:
  Mob& _mob;
  const EntityType& _threat;
  float _distance;
  std::optional<PathEntity> _path;
};
