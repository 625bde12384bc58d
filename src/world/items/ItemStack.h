// Some items of one kind: their id, how many they are, and how worn.
//
//   auto pickaxe = std::make_shared<ItemStack>(ItemSet::Get(BlockSet::WOOD_PICK_ID));  // new: full durability
//   pickaxe->DamageItem(1);
//   if (pickaxe->NeedToRemove()) slot = nullptr;
//
// Inventories share stacks: the hot bar holds the very stacks of the main slots. So a slot is a SharedStack, none when
// empty, and a copied stack is another one, with listeners of its own. An id without an item (from a file, or the sign
// in a room) answers neutrally and keeps what it holds. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/Event.h"

class Actor;
struct Aim;
class Block;
class Entity;
class Item;
class Map;
struct Ray;

class ItemStack : public std::enable_shared_from_this<ItemStack> {
 public:
  explicit ItemStack(uint8_t id, uint8_t count = 1, int16_t durability = 0)
      : _stackSize(count), _itemId(id), _itemDurability(durability) {}
  explicit ItemStack(const Item& item, uint8_t count = 1);
  // What the block drops when it has that metadata.
  ItemStack(const Block& block, uint8_t count, int16_t metadata);

  ItemStack(const ItemStack& other) : ItemStack(other._itemId, other._stackSize, other._itemDurability) {}
  ItemStack& operator=(const ItemStack& other);
  std::shared_ptr<ItemStack> Copy() const { return std::make_shared<ItemStack>(*this); }

  // ---- What it holds ----
  uint8_t ItemId() const { return _itemId; }
  uint8_t StackSize() const { return _stackSize; }
  // How much wear is left, from the item's MaxDurability down; for items with subtypes, the subtype.
  int16_t ItemDurability() const { return _itemDurability; }

  const Item* GetItem() const;  // none for an id without an item
  int MaxStackSize() const;
  int MaxDurability() const;
  bool HasSubtypes() const;
  std::string ItemName() const;         // the key of its text
  std::string DisplayItemName() const;  // the text

  // ---- Tests ----
  bool IsItemEqual(const ItemStack& other) const {  // whatever the counts
    return _itemId == other._itemId && _itemDurability == other._itemDurability;
  }
  bool IsItemStackDamageable() const;
  bool IsItemDamaged() const;
  bool IsStackable() const;
  // Whether it is used up or worn out, so that its slot is to be cleared.
  bool NeedToRemove() const;

  // ---- Count and wear ----
  // While false, as in creative games, nothing is used up or wears out, in any stack.
  inline static bool CanChange = false;

  void SetStackSize(uint8_t count) { _stackSize = count; }
  // Adds as many as fit, and tells how many did.
  uint8_t IncreaseItemCount(uint8_t count);
  void DecreaseItemCount(uint8_t count);
  // Takes fewer than there are off into a stack of their own.
  std::shared_ptr<ItemStack> SplitStack(uint8_t count);
  // Wears a damageable item.
  void DamageItem(int16_t damage);
  void DecreaseItemDurability(int16_t damage);
  // Raised at each wear. The durability may stand below 0 meanwhile.
  Event<> ItemDamaged;

  // ---- Use, as its item does it ----
  // Along a ray of the scene: builds, plants, tills, throws.
  void OnItemUse(Map& map, const Aim& aim, Actor& actor);
  // On an entity; whether it did anything.
  bool OnItemUse(Entity& entity, Actor& actor);
  void OnFoodEaten(Actor& actor);
  void OnBlockDestroyed(uint8_t id);
  void OnEntityHit();
  float GetStrVsBlock(const Block& block) const;
  bool CanHarvestBlock(const Block& block) const;
  int GetDamageVsEntity() const;

 private:
  uint8_t _stackSize;
  uint8_t _itemId;
  int16_t _itemDurability;
};

using SharedStack = std::shared_ptr<ItemStack>;
