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

  virtual SharedStack GetItem(int index) const = 0;
  virtual void SetItem(int index, SharedStack stack) = 0;

  // Takes up to that many items out of a slot; none when it is empty.
  virtual SharedStack DecreaseStackSize(int index, uint8_t count);

  virtual void Clear(int index) { SetItem(index, nullptr); }
  virtual void Clear();
};
