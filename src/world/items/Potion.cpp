/*
 * Looks potions up by id and plays out their effects on a target, one game tick for each OnUpdate
 * call. An effect keeps only the id of its potion, so the lookup is made again every tick.
 */
#include "world/items/Potion.h"

#include "core/log/SLogger.h"
#include "core/text/LanguageWrapper.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemStack.h"

std::string Potion::Name() const {
  return LanguageWrapper::Get(name);
}

const Potion* Potion::GetPotion(uint8_t id) {
  static constexpr Potion kPotions[] = {
      {Hunger, "Potion_Hunger", {0.48f, 0.53f, 0.21f, 1}},
      {Poison, "Potion_Poison", {0.31f, 0.58f, 0.19f, 1}},
  };
  for (const Potion& potion : kPotions) {
    if (potion.id == id) return &potion;
  }
  return nullptr;
}

void PotionEffect::Combine(const PotionEffect& other) {
  if (other.potionId != potionId) SLogger::LogError("This method should only be called for matching effects!");
  bool isStronger = other.amplifier > amplifier;
  bool isLonger = other.amplifier == amplifier && other.duration > duration;
  if (isStronger || isLonger) amplifier = other.amplifier, duration = other.duration;
}

bool PotionEffect::IsCurativeItem(const ItemStack& stack) {
  return stack.IsItemEqual(ItemStack(BlockSet::BucketMilk));
}

bool PotionEffect::OnUpdate(PotionTarget& target) {
  if (duration <= 0 || !Potion::GetPotion(potionId)) return false;
  if (potionId == Potion::Hunger) {
    target.AddFoodExhaustion(0.025f * static_cast<float>(amplifier + 1));
  } else {
    // Each level halves the ticks between two hits, rounded down: 25, 12, 6, 3, 1. From amplifier
    // 5 the shift gives 0, which means a hit every tick and must not reach the modulo. The mask
    // keeps the shift below the 32 bits of an int.
    int period = 25 >> (amplifier & 31);
    bool isDue = period == 0 || duration % period == 0;
    if (isDue && target.Health() >= 2) target.DamageEntity(1, nullptr);  // never deadly
  }
  return --duration > 0;
}
