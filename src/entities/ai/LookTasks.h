// What makes a mob look alive while it has nothing to do.
#pragma once

#include "entities/ai/EntityAIBase.h"

class Mob;

// Plays an idle scene with its sound.
class EntityAiLookIdle : public EntityAIBase {
 public:
  explicit EntityAiLookIdle(Mob& mob) : EntityAIBase(3), _mob(mob) {}
  bool ShouldExecute() override;
  bool ContinueExecuting() override;
  void StartExecuting() override;

 private:
  Mob& _mob;
  double _endsAt = 0;  // in seconds of frame time
};
