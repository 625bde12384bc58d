// What can be crafted, and from what. No recipe asks how its ingredients lie.
//
//   for (const Recipe* recipe : CraftingFactory::AllRecipes()) Show(recipe->CraftingResult());     // at a workbench
//   if (recipe->CanBeCrafted(inventory)) Drop(CraftingFactory::DoCraft(*recipe, inventory));
//
// Main thread.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "world/items/ItemStack.h"

class IPlayerInventory;

enum class CraftGroup : uint8_t { Block, Tool, Armor, Item, None };  // the tabs of the window

struct Portion {
  uint8_t id = 0;
  uint8_t count = 0;
};

struct Recipe {
  bool isWorkBenchNeeded;
  CraftGroup group;
  Portion result;
  Portion ingredients[3];  // the unused ones last

  std::span<const Portion> Components() const;
  ItemStack CraftingResult() const;  // new, without wear
  std::string Description() const;

  bool CanBeCrafted(const IPlayerInventory& inventory) const;
  // What is missing, and how much of it.
  std::vector<ItemStack> GetShortageRsources(const IPlayerInventory& inventory) const;
};

namespace CraftingFactory {

// In the order in which the windows show them: all, and those that need no workbench.
std::vector<const Recipe*> AllRecipes();
std::vector<const Recipe*> SimpleRecipes();

// Crafts once. Does nothing when something is missing or the result has no place. Returns the part of the result that
// has found no room, which is the caller's to put somewhere: usually a stack of 0.
ItemStack DoCraft(const Recipe& recipe, IPlayerInventory& inventory);

}  // namespace CraftingFactory
