// What was built and dug in a room since its archive was made: the last change of each cell, in the order of change.
#pragma once

#include <cstdint>
#include <list>
#include <unordered_map>

#include "net/wire/Records.h"

class ChangeList {
 public:
  static constexpr size_t kMaxCells = 250'000;

  struct Change {
    BlockInfo block;
    int32_t playerId = 0;  // 0 for those from before the server's start
    int64_t time = 0;
    // Two players changed the cell within 5 s. Each game has applied its own change first and the other's
    // second, so the later change is also sent back to the game that made it.
    bool isContested = false;
  };

  // A cell of a room as one number, and back.
  static int32_t CellOf(const BlockInfo& block);
  static BlockInfo BlockAt(int32_t cell, uint8_t type, uint8_t data);

  bool HasPlaceFor(const BlockInfo& block) const;
  const Change& Add(const BlockInfo& block, int32_t playerId, int64_t time);
  const std::list<Change>& All() const { return _changes; }

 private:
  std::list<Change> _changes;
  std::unordered_map<int32_t, std::list<Change>::iterator> _byCell;
};
