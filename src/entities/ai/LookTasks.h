// What makes a mob look alive while it has nothing to do.
#pragma once

#include "engine/Handle.h"
#include "entities/ai/EntityAIBase.h"

struct EntityType;
class LivingEntity;
class Mob;

// Follows somebody in front of it with its head, for five to seven seconds.
class EntityAiWatchClosest : public EntityAIBase {
 public:
  EntityAiWatchClosest(Mob& mob, const EntityType* watched, float distance)
      : EntityAIBase(Looks), _mob(mob), _watched(*watched), _distance(distance) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;
  void UpdateTask() override;
  void ResetTask() override;

 private:
  bool IsBehind(const LivingEntity& other) const;

  Mob& _mob;
  const EntityType& _watched;
  float _distance;
  Handle<LivingEntity> _closest;
  int _lookTime = 0;
};

// Plays an idle animation with its sound.
class EntityAiLookIdle : public EntityAIBase {
 public:
  explicit EntityAiLookIdle(Mob& mob) : EntityAIBase(Walks | Looks), _mob(mob) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;

 private:
  Mob& _mob;
  double _endsAt = 0;  // in seconds of frame time
};
