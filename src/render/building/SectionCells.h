// The cells of a section and those that touch it, copied, so that a build sees one state of the world and reads it
// without a lock. Also tells at once, for each row of 18 cells along z, which of them hold what: bit i for cell i.
#pragma once

#include <array>
#include <cstdint>

#include "world/Block.h"

class ChunkArea;

class SectionCells {
 public:
  // Places count from the cell before the section's corner: x * kX + y * kY + z, each 0 to 17.
  static constexpr int kWidth = 18, kY = kWidth, kX = kWidth * kWidth;

  // The lowest cells of the section stand at that height.
  SectionCells(const ChunkArea& area, int bottom);

  BlockData Get(int place) const { return _cells[static_cast<size_t>(place)]; }
  Neighbours Around(int place) const {
    return {{Get(place + 1), Get(place - 1), Get(place - kX), Get(place + kX), Get(place + kY), Get(place - kY)}};
  }

  struct Row {
    uint32_t cubes;   // opaque and whole
    uint32_t others;  // blocks of any other look
    uint32_t open;    // one sees the side of a cube through them
  };
  Row GetRow(int x, int y) const {
    constexpr uint64_t kAll = (1 << kWidth) - 1;
    uint64_t kinds = _kinds[static_cast<size_t>(x * kWidth + y)];
    return {static_cast<uint32_t>(kinds & kAll), static_cast<uint32_t>(kinds >> 20 & kAll),
            static_cast<uint32_t>(kinds >> 40 & kAll)};
  }

 private:
  std::array<BlockData, kWidth * kWidth * kWidth> _cells;
  std::array<uint64_t, kWidth * kWidth> _kinds;  // three fields of a Row each, 20 bits apart
};
