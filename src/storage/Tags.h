// The NBT tags that chunk records and the level file have in common: item stacks, and lists of compounds.
#pragma once

#include <cstdint>
#include <functional>

#include "core/Nbt.h"
#include "world/items/ItemStack.h"

// A stack in its slot: Slot, id, Damage, Count.
NbtCompound CreateItemTag(uint8_t slot, const ItemStack& stack);
// A tag without one of them is an IoError.
SharedStack ReadItemTag(const NbtCompound& tag);

// Calls the action for each compound of a list, if there is such a list. Where it throws, that element is left out and
// logged; the others are still good.
void ForEachTag(const NbtCompound& parent, const char* listName, const std::function<void(const NbtCompound&)>& action);
