/*
 * Eating raises the actor's food level and saturation, may add a potion effect and takes one item,
 * while using food on the map plants its block if it has one.
 */
#include "world/items/ItemFood.h"

#include <algorithm>

#include "engine/Random.h"
#include "world/items/Actor.h"
#include "world/items/ItemBlock.h"

ItemFood::ItemFood(const ItemRow& row, const Food& food, uint8_t plantedBlock)
    : Item(row), _food(food), _plantedBlock(plantedBlock) {}

void ItemFood::OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const {
  if (_plantedBlock) ItemBlock::Place(_plantedBlock, map, stack, aim, actor);
}

void ItemFood::OnEaten(ItemStack&, Actor& actor) const {
  constexpr int kMaxFoodLevel = 20, kTicksInSecond = 20;
  if (_food.potionId && Random::Float() < _food.potionEffectProbability)
    actor.AddPotionEffect({_food.potionId, _food.potionSeconds * kTicksInSecond, 0});

  int level = std::min(actor.FoodLevel() + _food.healAmount, kMaxFoodLevel);
  float saturation = actor.FoodSaturationLevel() + _food.saturationModifier * static_cast<float>(_food.healAmount) * 2;
  actor.SetFoodLevel(level);
  // Saturation may not pass the new food level: 18 points and 5 saturation with {5, 6} give level
  // 20 and min(65, 20) = 20.
  actor.SetFoodSaturationLevel(std::min(saturation, static_cast<float>(level)));
  UseUpCurrentItem(actor);
}
