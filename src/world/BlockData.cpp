/*
 * Answers questions about a cell by looking up its block and passing the whole cell on; air has no
 * block and gets a default, such as a full-cell size.
 */
#include "world/BlockData.h"

#include "world/Block.h"

std::string BlockData::Name() const {
  const ::Block* block = Block();
  return block ? block->Name() : "Air";
}

Vector3 BlockData::Size() const {
  const ::Block* block = Block();
  return block ? block->GetSize(*this) : Vector3(1);
}

Vector3 BlockData::CenterOffset() const {
  const ::Block* block = Block();
  return block ? block->GetCenterOffset(*this) : Vector3(0);
}

Vector3 BlockData::CursorSize() const {
  const ::Block* block = Block();
  return block ? block->GetCursorSize(*this) : Vector3(1);
}
