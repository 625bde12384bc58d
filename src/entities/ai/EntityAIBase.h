// One thing that a mob does when it feels like it: wander, panic, look at the player. Kinds add theirs to the mob's
// lists, see EntityAITasks.h.
#pragma once

#include <cstdint>

class EntityAIBase {
 public:
  // Tasks that share a bit never run together.
  enum Use { Walks = 1, Looks = 2, Jumps = 4, Aims = 1 };  // those that aim have a list of their own
  explicit EntityAIBase(int mutexBits = 0) : MutexBits(mutexBits) {}
  virtual ~EntityAIBase() = default;
  EntityAIBase(const EntityAIBase&) = delete;
  EntityAIBase& operator=(const EntityAIBase&) = delete;

  const int MutexBits;

  virtual bool ShouldExecute() = 0;                             // whether to begin; asked on every third tick at most
  virtual bool ContinueExecuting() { return ShouldExecute(); }  // whether to go on; asked on each tick
  virtual void StartExecuting() {}
  virtual void UpdateTask() {}  // on each tick while it runs, the first one too
  virtual void ResetTask() {}   // it has ended, or was pushed aside
};
