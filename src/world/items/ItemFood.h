// What can be eaten and drunk.
#pragma once

#include "world/items/Item.h"
#include "world/items/Potion.h"

struct Food {
  int healAmount;  // food points
  float saturationModifier;
  // What may come of it.
  uint8_t potionId = 0;
  int potionSeconds = 0;
  float potionEffectProbability = 0;
};

class ItemFood : public Item {
 public:
  // Food that can be planted gives the block that grows.
  ItemFood(const ItemRow& row, const Food& food, uint8_t plantedBlock = 0);

  bool IsFood() const override { return true; }
  uint8_t GetBlockId() const override { return _plantedBlock ? _plantedBlock : Id(); }
  void OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const override;
  void OnEaten(ItemStack& stack, Actor& actor) const override;

 private:
  Food _food;
  uint8_t _plantedBlock;
};
