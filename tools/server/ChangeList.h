// What was built and dug in a room since its archive was made: the last change of each cell, in the order of change.
#pragma once

#include <cstdint>
#include <list>
#include <unordered_map>
#include <vector>

#include "net/wire/Payloads.h"

class ChangeList {
 public:
  static constexpr size_t kMaxCells = 250'000;

  struct Change {
    BlockInfo block;
    int32_t playerId = 0;  // 0 when nobody's game is sure to have it
    // Before it, somebody else changed the cell. However long ago that was, the news may still be on its way to the
    // game that made this change, and would undo it there. So this one is sent to that game too.
    bool isContested = false;
    bool isFromDisk = false;  // nobody has changed the cell since the server started
  };

  // A cell of a room as one number, and back.
  static int32_t CellOf(const BlockInfo& block);
  static BlockInfo BlockAt(int32_t cell, uint8_t type, uint8_t data);

  bool HasPlaceFor(const BlockInfo& block) const;
  // Whether the cell has been changed without the request's player having heard of it: he replaces something else. What
  // comes from the disk does not count, since it may be older than what he has heard of; but it does against news that
  // he only hands on, a block that replaces itself, since that may be older still.
  bool IsNewsTo(const BlockRequest& request) const;
  const Change& Add(const BlockInfo& block, int32_t playerId);
  // The player's game is sent all changes anew, and may change cells before they arrive. So even his own count as
  // somebody else's.
  void Disown(int32_t playerId);
  const std::list<Change>& All() const { return _changes; }

  // While nobody is in the room its changes take a tenth of the memory, and only these three work: a server keeps many
  // rooms. A new list is at rest.
  void AddAtRest(const BlockInfo& block, bool isFromDisk = true) {
    _resting.push_back({CellOf(block), block.blockType, block.blockData, isFromDisk});
  }
  void Rest();
  void Wake();

 private:
  struct Resting {
    int32_t cell;
    uint8_t type, data;
    bool isFromDisk;
  };
  std::vector<Resting> _resting;

  std::list<Change> _changes;
  std::unordered_map<int32_t, std::list<Change>::iterator> _byCell;
};
