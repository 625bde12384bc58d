// The 27 slots of a chest.
#pragma once

#include <array>

#include "world/blocks/TileEntity.h"
#include "world/items/IInventory.h"

class ChestTileEntity : public TileEntity, public IInventory {
 public:
  static constexpr int ChestSize = 27;

  std::string_view Id() const override { return "Chest"; }
  IInventory* Inventory() override { return this; }

  std::string Name() const override { return "inventory.chest"; }
  std::span<SharedStack> Contents() override { return _chestContents; }

  // Moves up to that many items of a stack into the chest: first to stacks of the same kind, then into empty slots.
  // What finds no room stays in the stack. False when not even one did.
  bool AddItemStack(ItemStack& stack, uint8_t count);
  // Clears the slots whose stacks are used up.
  void CheckInventoryItems();

 private:
  int FindSlotFor(const ItemStack& stack) const;

  std::array<SharedStack, ChestSize> _chestContents;
};
