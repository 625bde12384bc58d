/*
 * Copies the cells in rows along z and packs the kinds of each row into one word, by a table with
 * an entry for each id. The middle 16 cells of a row share a chunk and come straight from its
 * content; the two at the ends lie in other chunks and are fetched singly. Heights outside the
 * world and chunks without content get filler cells, so no place stays unset.
 */
#include "render/building/SectionCells.h"

#include <algorithm>

#include "world/Chunk.h"
#include "world/ChunkArea.h"

namespace {

// Shifted by z, at most 17, each flag stays within its own field of 20 bits: kOther at z = 3 sets
// bit 23.
constexpr uint64_t kCube = 1, kOther = uint64_t{1} << 20, kOpen = uint64_t{1} << 40;

uint64_t KindOf(int id) {
  const Block* block = BlockSet::Find(id);
  if (!block) return kOpen;
  BlockData cell(id, 0, 0, 0);
  // Without even kOpen, a stub hides the sides of cubes next to it.
  if (cell.IsStub()) return 0;
  bool isWhole = block->Shape() == Shape::Cube && !cell.IsPartlyTransparent();
  if (!cell.IsTransparent() && isWhole) return kCube;
  return kOther | (cell.IsSeeThrough() ? kOpen : 0);
}

// By id.
const std::array<uint64_t, 256>& Kinds() {
  static const std::array<uint64_t, 256> kinds = [] {
    std::array<uint64_t, 256> all;
    for (int id = 0; id < 256; ++id) all[static_cast<size_t>(id)] = KindOf(id);
    return all;
  }();
  return kinds;
}

// Above the world there is the open sky, below it nothing is ever seen.
BlockData OutsideTheWorld(int height) {
  return height < 0 ? BlockData::Stub() : BlockData();
}

}  // namespace

SectionCells::SectionCells(const ChunkArea& area, int bottom) {
  const std::array<uint64_t, 256>& kinds = Kinds();
  for (int x = 0; x < kWidth; ++x) {
    for (int y = 0; y < kWidth; ++y) {
      BlockData* row = &_cells[static_cast<size_t>(x * kX + y * kY)];
      int height = bottom + y - 1;
      // As unsigned, -1 becomes huge, so one comparison catches both ends.
      if (static_cast<unsigned>(height) >= Chunk::SIZE_Y) {
        std::fill_n(row, kWidth, OutsideTheWorld(height));
      } else {
        ChunkArea::Place before = ChunkArea::At(x + 15, height, 15), first = before + ChunkArea::kForward;
        row[0] = area.Get(before);
        if (const ChunkContent* content = area.GetContent(first)) {
          int index = ChunkArea::IndexIn(first);
          for (int z = 0; z < 16; ++z) row[z + 1] = content->GetBlock(index + z);
        } else {
          std::fill_n(row + 1, 16, BlockData::Stub());
        }
        row[kWidth - 1] = area.Get(first + 16 * ChunkArea::kForward);
      }

      uint64_t kindsOfRow = 0;
      for (int z = 0; z < kWidth; ++z) kindsOfRow |= kinds[static_cast<size_t>(row[z].Id())] << z;
      _kinds[static_cast<size_t>(x * kWidth + y)] = kindsOfRow;
    }
  }
}
