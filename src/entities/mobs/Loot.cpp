/*
 * Rolls each drop of a kind by itself, then perhaps a rare one.
 */
#include "entities/mobs/Loot.h"

#include "engine/Random.h"

namespace {

void Add(const Loot::Drop& drop, std::vector<ItemStack>& stacks) {
  // The upper bound is exclusive: 1 to 3 draws from Int(1, 4).
  const auto count = static_cast<uint8_t>(Random::Int(drop.least, drop.most + 1));
  if (count == 0 || !drop.odds.Win()) return;
  const bool isOther = drop.orElse && Random::Int(0, 2) == 0;
  stacks.emplace_back(isOther ? drop.orElse : drop.item, count);
  if (drop.alongWith) stacks.emplace_back(drop.alongWith, count);
}

}  // namespace

bool Loot::Odds::Win() const {
  // Odds {2, 3} draw 0, 1 or 2, and 0 and 1 win.
  return Random::Int(0, in) < times;
}

std::vector<ItemStack> Loot::Roll(bool wasRecentlyHit) const {
  std::vector<ItemStack> stacks;
  for (const Drop& drop : drops) Add(drop, stacks);
  if (wasRecentlyHit && !rare.empty() && rareOdds.Win()) Add(Random::GetRandomItem(rare), stacks);
  return stacks;
}
