/*
 * Keeps changes in a list ordered by time, with a map from packed cell number to list node, so
 * replacing one needs no search. Wake must fill both from the compact resting vector before
 * lookups mean anything; Rest packs them back.
 */
#include "server/ChangeList.h"

#include <utility>

int32_t ChangeList::CellOf(const BlockInfo& block) {
  // From the top bits down: 5 for chunkX, 5 for chunkZ, 4 for x, 4 for z, 7 for y. Chunk (1, 2)
  // with x 3, z 4, y 5 gives 1120773. A field beyond its range would spill into its neighbour.
  return block.chunkX << 20 | block.chunkZ << 15 | block.x << 11 | block.z << 7 | block.y;
}

BlockInfo ChangeList::BlockAt(int32_t cell, uint8_t type, uint8_t data) {
  const auto bits = [cell](int first, int count) { return int16_t(cell >> first & ((1 << count) - 1)); };
  return {bits(11, 4), bits(0, 7), bits(7, 4), bits(20, 5), bits(15, 5), type, data};
}

bool ChangeList::HasPlaceFor(const BlockInfo& block) const {
  // A full list still takes changes to cells it already holds, since these replace an entry.
  return _changes.size() < kMaxCells || _byCell.contains(CellOf(block));
}

bool ChangeList::IsNewsTo(const BlockRequest& request) const {
  const auto place = _byCell.find(CellOf(request.block));
  if (place == _byCell.end()) return false;
  const auto isReplaced = [&](const BlockInfo& block) {
    return block.blockType == request.prevBlockType && block.blockData == request.prevBlockData;
  };
  const bool isHandedOn = isReplaced(request.block);
  if (place->second->isFromDisk && !isHandedOn) return false;
  return !isReplaced(place->second->block);
}

const ChangeList::Change& ChangeList::Add(const BlockInfo& block, int32_t playerId) {
  Change change{block, playerId};
  const auto [place, isNew] = _byCell.try_emplace(CellOf(block));
  if (!isNew) {
    // It stays contested: the player's last change, which was sent back, may still be on its way too.
    const Change& last = *place->second;
    change.isContested = last.playerId != playerId || last.isContested;
    _changes.erase(place->second);
  }
  // Goes to the end even when the cell was known, which keeps the list in order of change.
  place->second = _changes.insert(_changes.end(), change);
  return _changes.back();
}

void ChangeList::Disown(int32_t playerId) {
  for (Change& change : _changes) {
    if (change.playerId == playerId) change.playerId = 0;
  }
}

void ChangeList::Rest() {
  _resting.reserve(_changes.size());
  for (const Change& change : _changes) AddAtRest(change.block, change.isFromDisk);
  _changes.clear();
  _byCell = {};
}

void ChangeList::Wake() {
  _byCell.reserve(_resting.size());
  for (const Resting& change : std::exchange(_resting, {})) {
    Add(BlockAt(change.cell, change.type, change.data), 0);
    _changes.back().isFromDisk = change.isFromDisk;
  }
}
