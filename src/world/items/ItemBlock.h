// Items that put a block into the world: where the ray hits, if the block may stand there and nobody is in the way.
#pragma once

#include "world/items/Item.h"

class ItemBlock : public Item {
 public:
  // The item of a block, drawn as the block itself.
  explicit ItemBlock(const Block& block);
  // An item with an icon that places a block of another id: doors, beds, fences, seeds.
  ItemBlock(const ItemRow& row, uint8_t block) : Item(row), _block(block) {}

  uint8_t GetBlockId() const override { return _block; }
  bool IsBlock() const override { return _block == Id(); }
  void OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const override;

  // Places a block, with its second cell if it has two, and uses one item up.
  static void Place(uint8_t block, Map& map, ItemStack& stack, const Aim& aim, Actor& actor);

 private:
  uint8_t _block;
};

// Half slabs. Two of the same variant join into a double one.
class ItemSlab : public ItemBlock {
 public:
  using ItemBlock::ItemBlock;
  bool HasSubtypes() const override { return true; }
  std::string GetName(const ItemStack& stack) const override;
  std::string GetDisplayName(const ItemStack& stack) const override;
  void OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const override;
};

// Signs stand on the ground, turned towards the player, or hang on a wall.
class ItemSign : public Item {
 public:
  using Item::Item;
  void OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const override;
};
