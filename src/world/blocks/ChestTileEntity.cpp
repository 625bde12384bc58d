/*
 * Stores items in a chest by looking for one slot at a time: each search sees what the round
 * before it has filled, until the items or the slots run out.
 */
#include "world/blocks/ChestTileEntity.h"

#include <algorithm>

int ChestTileEntity::FindSlotFor(const ItemStack& stack) const {
  auto find = [&](auto condition) {
    auto found = std::find_if(_chestContents.begin(), _chestContents.end(), condition);
    return found == _chestContents.end() ? -1 : static_cast<int>(found - _chestContents.begin());
  };
  int slot = find([&](const SharedStack& there) {
    return there && there->IsItemEqual(stack) && there->IsStackable() && there->StackSize() < there->MaxStackSize();
  });
  return slot != -1 ? slot : find([](const SharedStack& there) { return !there; });
}

bool ChestTileEntity::AddItemStack(ItemStack& stack, uint8_t count) {
  int slot = FindSlotFor(stack);
  if (slot == -1) return false;
  // With a limit of 64, 10 items that meet a stack of 60 leave 4 there; that slot no longer
  // matches, and the next search places the other 6.
  for (; slot != -1 && count > 0; slot = FindSlotFor(stack)) {
    SharedStack& there = _chestContents[static_cast<size_t>(slot)];
    uint8_t added = there ? there->IncreaseItemCount(count) : count;
    if (!there) there = std::make_shared<ItemStack>(stack.ItemId(), count, stack.ItemDurability());
    // The count must not exceed the stack's size, or the byte wraps: 3 less 5 gives 254.
    stack.SetStackSize(static_cast<uint8_t>(stack.StackSize() - added));
    count = static_cast<uint8_t>(count - added);
  }
  MarkChanged();
  return true;
}

void ChestTileEntity::CheckInventoryItems() {
  for (SharedStack& stack : _chestContents) {
    if (stack && stack->NeedToRemove()) stack = nullptr;
  }
}
