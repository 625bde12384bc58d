// Buckets, saddles, and what is thrown.
#pragma once

#include "world/items/Item.h"

// Milks cows.
class ItemBucket : public Item {
 public:
  using Item::Item;
  bool OnItemUse(ItemStack& stack, Entity& entity, Actor& actor) const override;
};

// Cures all effects and leaves the empty bucket.
class ItemBucketMilk : public Item {
 public:
  using Item::Item;
  void OnEaten(ItemStack& stack, Actor& actor) const override;
};

class ItemSaddle : public Item {
 public:
  using Item::Item;
  bool OnItemUse(ItemStack& stack, Entity& entity, Actor& actor) const override;
};

// Eggs and spawners fly, and what they hold comes out where they land.
class ItemThrown : public Item {
 public:
  using Item::Item;
  void OnItemUse(Map& map, ItemStack& stack, const Aim& aim, Actor& actor) const override;
};
