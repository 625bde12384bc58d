// Writes to the database on a thread of its own, in order, and commits whatever has gathered meanwhile as one group: no
// room waits for the disk. A group that cannot be written is tried again each second, and nothing after it is
// confirmed.
#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "server/Database.h"

class Ledger {
 public:
  // Nobody else may use the database once something is written.
  explicit Ledger(Database& database);
  ~Ledger();  // commits the rest; when that fails, the program ends with an error

  void Write(const char* sql, std::vector<Database::Value> values);
  // Called on the ledger's thread, once all that was written before is on the disk.
  void WhenOnDisk(std::function<void()> confirm);
  // The same, but a disk that refuses something holds this up no longer.
  void WhenTried(std::function<void()> confirm);
  bool IsBehind();  // the disk is slower than those who write

 private:
  struct Group {
    std::vector<std::pair<const char*, std::vector<Database::Value>>> statements;
    std::vector<std::function<void()>> confirmations, afterTrial;
    bool IsEmpty() const { return statements.empty() && confirmations.empty() && afterTrial.empty(); }
  };

  void Work();
  bool Commit(const Group& group);
  bool CommitAtLast(const Group& group);  // false at the end

  Database& _database;
  std::mutex _mutex;
  std::condition_variable _changed;
  Group _waiting;
  bool _isEnding = false;
  std::thread _thread;
};
