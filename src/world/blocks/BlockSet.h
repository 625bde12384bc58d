// The table of blocks: one Block for each id that a cell may hold.
//
//   if (const Block* block = BlockSet::Find(cell.Id())) block->BreakBlock(map, position);
//   bool dark = BlockSet::traits[BlockSet::STONE_ID].opaque;
//
// The table is made when it is first needed and never changes: any thread may read it.
#pragma once

#include <array>
#include <cstdint>
#include <span>

class Block;

namespace BlockSet {

// None for air and for ids without a block; the stub for 255 and -1. Ids beyond a byte are an IndexOutOfRangeError.
const Block* Find(int id);
// The block of an id that is known to have one.
const Block& Get(uint8_t id);
// The block of space that is not loaded.
const Block& StubBlock();

// Whether an id names a block that the world may hold.
bool IsPresent(int id);

// All blocks by rising id.
std::span<const Block* const> All();

// The item that stands for a block where the result of a recipe is shown.
uint8_t BlockToItem(uint8_t id);

// ---- For hot loops: what an id tells without its block ----

struct Traits {
  bool registered : 1 = false;  // it names a block, be it the stub
  bool opaque : 1 = false;
  bool obstacle : 1 = false;  // entities bump into it
  bool randomTicks : 1 = false;
  bool particles : 1 = false;
  bool tileEntity : 1 = false;
  bool ore : 1 = false;  // slow to dig without the right tool
  uint8_t luminous = 0;  // the block light it gives off, 0 to 15
};
extern const std::array<Traits, 256> traits;

}  // namespace BlockSet
