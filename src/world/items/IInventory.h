// A row of slots for stacks: a chest, a furnace, what the player carries. An empty slot holds none.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "world/items/ItemStack.h"

class IInventory {
 public:
  virtual ~IInventory() = default;

  virtual std::string Name() const = 0;
  virtual int InventoryStackLimit() const { return 64; }
  virtual std::span<SharedStack> Contents() = 0;

  // An index without a slot reads as none and takes nothing.
  virtual SharedStack GetItem(int index);
  virtual void SetItem(int index, SharedStack stack);

  // Takes up to that many items out of a slot; none when it is empty.
  SharedStack DecreaseStackSize(int index, uint8_t count);

  void Clear(int index) { SetItem(index, nullptr); }
  virtual void Clear();
};
