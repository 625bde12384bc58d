// What furnaces make of things, and how long fuels burn. Only the id of a stack counts; no stack is neither source nor
// fuel. Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "world/items/ItemStack.h"

namespace FurnaceFactory {

inline constexpr int kNoItem = -1;

// The one item that one item of the source becomes, or kNoItem.
int GetSmeltedId(const ItemStack* source);
SharedStack GetSmeltingResult(const ItemStack* source);  // the same as a new stack, or none
bool ItemIsSource(const ItemStack* stack);

// What the window says about making an item; empty for what is not made in furnaces.
std::string GetDescriptionRecipe(int resultItemId);

// In game ticks; 0 for what does not burn.
int GetItemBurnTime(const ItemStack* fuel);
bool ItemIsFuel(const ItemStack* stack);

}  // namespace FurnaceFactory
