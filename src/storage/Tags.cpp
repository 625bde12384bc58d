/*
 * Converts item stacks to NBT compounds and back, and runs an action over the compounds of a named
 * list.
 */
#include "storage/Tags.h"

#include <exception>
#include <memory>
#include <string>

#include "core/log/SLogger.h"

NbtCompound CreateItemTag(uint8_t slot, const ItemStack& stack) {
  NbtCompound tag;
  // NBT bytes are signed: slot 200 is stored as -56.
  tag.Add<int8_t>("Slot", static_cast<int8_t>(slot));
  tag.Add<int16_t>("id", stack.ItemId());
  tag.Add<int16_t>("Damage", stack.ItemDurability());
  tag.Add<int8_t>("Count", static_cast<int8_t>(stack.StackSize()));
  return tag;
}

// Slot is not read here: whoever puts the stack back takes it from the tag.
SharedStack ReadItemTag(const NbtCompound& tag) {
  return std::make_shared<ItemStack>(tag.Number<uint8_t>("id"), tag.Number<uint8_t>("Count"),
                                     tag.Number<int16_t>("Damage"));
}

void ForEachTag(const NbtCompound& parent, const char* listName,
                const std::function<void(const NbtCompound&)>& action) {
  const NbtList* list = parent.Find<NbtList>(listName);
  if (!list) return;
  for (const NbtValue& value : list->Values()) {
    try {
      // An element of another type is skipped without a log entry.
      if (const auto* tag = value.As<NbtCompound>()) action(*tag);
    } catch (const std::exception& error) {
      SLogger::LogError(std::string("One of the stored ") + listName + " is lost: " + error.what());
    }
  }
}
