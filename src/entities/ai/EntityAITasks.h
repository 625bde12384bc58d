// What a mob does, by importance: the scheduler of its tasks.
//
//   tasks.AddTask(0, std::make_unique<EntityAiSwimming>(*this));     // smaller numbers matter more
//   tasks.AddTask(5, std::make_unique<EntityAiWander>(*this, 0.25f));
//   tasks.OnUpdateTasks();                                           // on each tick
//
// On every third tick tasks may begin, and push aside less important ones that exclude them. On each tick those that
// run are asked whether they want to go on. Tasks are looked at in the order in which they were added.
#pragma once

#include <memory>
#include <vector>

#include "entities/ai/EntityAIBase.h"

class EntityAITasks {
 public:
  // Returns the task, which the list owns.
  EntityAIBase& AddTask(int priority, std::unique_ptr<EntityAIBase> task);
  // Ends it when it runs. Nothing happens when it is not in the list.
  void RemoveTask(const EntityAIBase& task);
  void Clear();

  void OnUpdateTasks();
  bool IsRunning(const EntityAIBase& task) const;

 private:
  struct Entry {
    std::unique_ptr<EntityAIBase> action;
    int priority;
  };

  void Evaluate();
  void Continue();
  bool CanUse(const Entry& entry) const;
  void Stop(Entry* entry);

  std::vector<std::unique_ptr<Entry>> _entries;
  std::vector<Entry*> _running;  // in the order in which they began
  std::vector<Entry*> _beginning;
  int _tickCount = 0;
};
