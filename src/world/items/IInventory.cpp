#include "world/items/IInventory.h"

#include <utility>

SharedStack IInventory::GetItem(int index) {
  auto slots = Contents();
  return index >= 0 && static_cast<size_t>(index) < slots.size() ? slots[static_cast<size_t>(index)] : nullptr;
}

void IInventory::SetItem(int index, SharedStack stack) {
  auto slots = Contents();
  if (index >= 0 && static_cast<size_t>(index) < slots.size()) slots[static_cast<size_t>(index)] = std::move(stack);
}

SharedStack IInventory::DecreaseStackSize(int index, uint8_t count) {
  SharedStack stack = GetItem(index);
  if (stack && count < stack->StackSize()) return stack->SplitStack(count);
  Clear(index);
  return stack;
}

void IInventory::Clear() {
  for (SharedStack& slot : Contents()) slot = nullptr;
}
