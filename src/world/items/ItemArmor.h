// Helmets, chest plates, leggings and boots.
#pragma once

#include "world/items/Item.h"

class ItemArmor : public Item {
 public:
  ItemArmor(const ItemRow& row, const ArmorPiece& armor) : Item(row), _armor(armor) {
    _maxStackSize = 1;
    _maxDurability = armor.MaxDurability();
  }
  const ArmorPiece* Armor() const override { return &_armor; }

 private:
  ArmorPiece _armor;
};
