// Tools and weapons. What they dig well, what they may harvest and how fast they wear depends on the kind; how fast
// they dig, how long they last and what ores they master, on the material.
#pragma once

#include "world/items/Item.h"

enum class ToolKind : uint8_t { Sword, Shovel, Pickaxe, Axe, Hoe, Shears };

class ItemTool : public Item {
 public:
  ItemTool(const ItemRow& row, ToolKind kind, const ToolMaterial& material);

  static bool IsSword(const ItemStack* stack);  // false for none

  const ToolMaterial* Tool() const override { return &_material; }

  float GetStrengthVsBlock(const Block& block) const override;
  bool CanHarvestBlock(const Block& block) const override;
  int GetDamageVsEntity() const override;
  void OnBlockDestroyed(ItemStack& stack, const Block& block) const override;
  void HitEntity(ItemStack& stack) const override;

  // Hoes till.
  void OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const override;
  // Shears shear.
  bool OnItemUse(ItemStack& stack, Entity& entity, Actor& actor) const override;

 private:
  bool IsMadeFor(const Block& block) const;

  ToolKind _kind;
  const ToolMaterial& _material;
};
