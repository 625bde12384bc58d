/*
 * Queues statements and callbacks under a mutex; the worker thread takes the whole queue as one
 * Group, commits it in one transaction and runs its callbacks outside the lock. A failed group
 * stays with the worker while later statements gather in _waiting, so the order of writing holds.
 * Destruction lets the worker drain the queue, then joins it.
 */
#include "server/Ledger.h"

#include <utility>

#include "engine/Errors.h"
#include "engine/ExitCode.h"
#include "engine/Log.h"

Ledger::Ledger(Database& database) : _database(database), _thread([this] { Work(); }) {}

Ledger::~Ledger() {
  {
    std::lock_guard lock(_mutex);
    _isEnding = true;
  }
  _changed.notify_one();
  _thread.join();
}

void Ledger::Write(const char* sql, std::vector<Database::Value> values) {
  std::lock_guard lock(_mutex);
  _waiting.statements.emplace_back(sql, std::move(values));
  _changed.notify_one();
}

void Ledger::WhenOnDisk(std::function<void()> confirm) {
  std::lock_guard lock(_mutex);
  _waiting.confirmations.push_back(std::move(confirm));
  _changed.notify_one();
}

void Ledger::WhenTried(std::function<void()> confirm) {
  std::lock_guard lock(_mutex);
  _waiting.afterTrial.push_back(std::move(confirm));
  _changed.notify_one();
}

bool Ledger::IsBehind() {
  constexpr size_t kMany = 20'000;
  std::lock_guard lock(_mutex);
  return _waiting.statements.size() > kMany;
}

void Ledger::Work() {
  for (;;) {
    Group group;
    {
      std::unique_lock lock(_mutex);
      _changed.wait(lock, [this] { return _isEnding || !_waiting.IsEmpty(); });
      // Nothing is waiting here only when ending, so what was queued before the destructor ran
      // still gets its commit.
      if (_waiting.IsEmpty()) return;
      group = std::exchange(_waiting, {});
    }
    const bool isOnDisk = Commit(group);
    // One try is enough for these, whatever its result.
    for (const auto& confirm : group.afterTrial) confirm();
    if (!isOnDisk && !CommitAtLast(group)) return ExitCode::Fail("The disk has not taken what players did last");
    for (const auto& confirm : group.confirmations) confirm();
  }
}

bool Ledger::CommitAtLast(const Group& group) {
  constexpr std::chrono::seconds kPause(1);
  for (auto nextTrial = std::chrono::steady_clock::now() + kPause;;) {
    std::unique_lock lock(_mutex);
    // Wakes early for WhenTried callbacks that arrive during the pause, while statements queued
    // with them stay in _waiting. Once the ledger is ending there is no further try.
    _changed.wait_until(lock, nextTrial, [this] { return _isEnding || !_waiting.afterTrial.empty(); });
    if (_isEnding) return false;
    const auto afterTrial = std::exchange(_waiting.afterTrial, {});
    lock.unlock();
    for (const auto& confirm : afterTrial) confirm();
    if (std::chrono::steady_clock::now() < nextTrial) continue;
    if (Commit(group)) return true;
    nextTrial = std::chrono::steady_clock::now() + kPause;
  }
}

bool Ledger::Commit(const Group& group) {
  // Callbacks alone need no transaction.
  if (group.statements.empty()) return true;
  try {
    _database.Run("BEGIN");
    for (const auto& [sql, values] : group.statements) _database.Run(sql, values);
    _database.Run("COMMIT");
    return true;
  } catch (const IoError& error) {
    Log::Error(error.what());
    _database.RollBack();
    return false;
  }
}
