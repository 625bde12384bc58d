// What a kind of creature leaves behind when it dies.
//
//   const Loot loot{.drops = {{RAW_BEEF_ID, 1, 3}, {.item = Leather, .odds = {2, 3}}}, .rare = {{IRON_INGOT_ID}}};
//   for (const ItemStack& stack : loot.Roll(mob.CanDropRareItems())) ...
#pragma once

#include <cstdint>
#include <vector>

#include "world/items/ItemStack.h"

struct Loot {
  struct Odds {
    int times = 1, in = 1;
    bool Win() const;
  };
  struct Drop {
    uint8_t item;
    int least = 1, most = 1;  // how many; none makes no stack
    Odds odds = {};
    uint8_t alongWith = 0;  // another item, and as many of it
    uint8_t orElse = 0;     // another item in its place, every other time
  };

  std::vector<Drop> drops = {};
  std::vector<Drop> rare = {};  // one of these, with luck, from a creature that somebody has just hit
  Odds rareOdds = {5, 200};

  std::vector<ItemStack> Roll(bool wasRecentlyHit) const;
};
