/*
 * Keeps a mob's tasks and decides on each tick which of them run. _entries owns them, while
 * _running and _beginning hold plain pointers into it, so an entry has to leave _running before it
 * is erased. Every third OnUpdateTasks, from the first on, weighs all entries; the ticks between
 * ask just the running ones. UpdateTask follows either way.
 */
#include "entities/ai/EntityAITasks.h"

#include <algorithm>
#include <utility>

EntityAIBase& EntityAITasks::AddTask(int priority, std::unique_ptr<EntityAIBase> task) {
  // Each entry has its own allocation, so the pointers in _running stay valid when _entries grows.
  _entries.push_back(std::make_unique<Entry>(Entry{std::move(task), priority}));
  _running.reserve(_entries.capacity());  // so that no tick has to
  _beginning.reserve(_entries.capacity());
  return *_entries.back()->action;
}

void EntityAITasks::RemoveTask(const EntityAIBase& task) {
  const auto found =
      std::find_if(_entries.begin(), _entries.end(), [&](const auto& entry) { return entry->action.get() == &task; });
  if (found == _entries.end()) return;
  if (IsRunning(task)) Stop(found->get());
  _entries.erase(found);
}

void EntityAITasks::Clear() {
  while (!_entries.empty()) RemoveTask(*_entries.front()->action);
}

bool EntityAITasks::IsRunning(const EntityAIBase& task) const {
  return std::any_of(_running.begin(), _running.end(),
                     [&](const Entry* entry) { return entry->action.get() == &task; });
}

void EntityAITasks::OnUpdateTasks() {
  constexpr int kUpdateTickPeriod = 3;
  if (_tickCount++ % kUpdateTickPeriod == 0) {
    Evaluate();
  } else {
    Continue();
  }
  for (size_t i = 0; i < _running.size(); ++i) _running[i]->action->UpdateTask();
}

void EntityAITasks::Evaluate() {
  _beginning.clear();
  for (size_t i = 0; i < _entries.size(); ++i) {  // a task may add others
    Entry* entry = _entries[i].get();
    const bool canUse = CanUse(*entry);
    if (IsRunning(*entry->action)) {
      if (!canUse || !entry->action->ContinueExecuting()) Stop(entry);
    } else if (canUse && entry->action->ShouldExecute()) {
      _beginning.push_back(entry);
      // It counts as running at once, so entries later in this pass are already kept out or pushed
      // aside by it.
      _running.push_back(entry);
    }
  }
  // Starting waits until the pass is over, so that ResetTask of a task pushed aside cannot undo
  // what the new one sets, such as a shared speed.
  for (Entry* entry : _beginning) entry->action->StartExecuting();
}

void EntityAITasks::Continue() {
  // i stays put after Stop, which moves the next entry into its place.
  for (size_t i = 0; i < _running.size();) {
    Entry* entry = _running[i];
    if (entry->action->ContinueExecuting()) {
      ++i;
    } else {
      Stop(entry);
    }
  }
}

// Whether no task that runs keeps it out: one as important as itself, or more, that excludes it.
bool EntityAITasks::CanUse(const Entry& entry) const {
  return std::none_of(_running.begin(), _running.end(), [&](const Entry* other) {
    return other != &entry && entry.priority >= other->priority && (entry.action->MutexBits & other->action->MutexBits);
  });
}

void EntityAITasks::Stop(Entry* entry) {
  std::erase(_running, entry);
  entry->action->ResetTask();
}
