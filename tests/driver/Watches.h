// What watches over a long play: the log, the memory, and where the player has been.
#pragma once

#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/Event.h"

// What is allocated now, also under a sanitizer.
int HeapKilobytes();

// Hears of the errors that the game logs and lives with, such as an exception in a task. Those that a lost link brings
// are none.
class ErrorWatch {
 public:
  ErrorWatch();
  // Throws the first. Call it often: the developer's switch turns the log on and off, too.
  void Check();

 private:
  std::mutex _mutex;
  std::string _first;
  Subscription _log;
};

// Memory may rise while caches and pools fill, but not for ever.
class MemoryWatch {
 public:
  // At moments that are alike, such as at the main menu.
  void Sample() { _samples.push_back(HeapKilobytes()); }
  // The least of each quarter of the samples, in KB. Throws when it has kept growing.
  std::string Check() const;

 private:
  std::vector<int> _samples;
};

// Counts how often each window has opened, and each kind of place was entered.
class VisitWatch {
 public:
  void Look();
  std::string Describe() const;

 private:
  std::set<std::string> _present;
  std::map<std::string, int> _visits;
};
