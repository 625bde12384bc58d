// What the player carries: main slots, four pieces of armour, and the hot bar, which holds the very stacks of main
// slots. The player owns it:
//
//   ItemStack stone(BlockSet::STONE_ID, 100);
//   inventory.AddItemStackToInventory(stone);               // what does not fit stays in `stone`
//   inventory.SetCurrentItem(inventory.HotBar()[2]);        // into the hand
//   Listen(inventory.NotifyInventoryChanged, [this] { Redraw(); });
//
// Survival games have 36 main slots, and tools that matter. Creative ones have 256, with everything there is, and
// nothing in them is ever used up.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "world/items/Actor.h"
#include "world/items/Materials.h"

class Block;
struct PlayerState;

class InventoryPlayer : public IPlayerInventory {
 public:
  static constexpr int MaxHotBarSize = 9;

  // ---- Who shows it listens ----
  Event<> NotifyInventoryChanged;
  Event<> ArmorDamaged;  // what is worn took wear

  // ---- Slots ----
  int MaxSize() const { return static_cast<int>(_main.size()); }
  std::span<SharedStack> Contents() override { return _main; }
  std::span<SharedStack, 4> ArmorContents() { return _armor; }  // by ArmorType
  std::span<SharedStack> HotBar() override { return std::span(_hotBar).first(_hotBarCount); }
  // As many as the screen has keys for, which are the first. What lies behind them comes back with a wider screen, but
  // not into the hand.
  void SetHotBarCount(int count);

  // The main slots, then the four of armour.
  SharedStack GetItem(int index) override;
  void SetItem(int index, SharedStack stack) override;

  // ---- The hand ----
  SharedStack CurrentItem() const override;
  int CurrentItemIndex() const override { return _currentItemIndex; }
  // A stack that is not in the hot bar gets a place there, the last resort being the first slot, and the others move
  // up. None for the bare hand.
  void SetCurrentItem(SharedStack stack);

  // ---- Questions ----
  int GetFirstEmptyStackIndex() const;                            // -1 when all are full
  int GetFirstAvailableStackIndex(const ItemStack& stack) const;  // of a stack like it that has room, or -1
  int GetFirstStackIndex(const ItemStack& stack) const;           // of this very stack, or -1
  int GetInventorySlotContainItem(int itemId) const;              // or -1
  bool HasItem(int itemId) const { return GetInventorySlotContainItem(itemId) >= 0; }
  bool HasItemStack(const ItemStack& stack) const;  // worn or carried, whatever the count
  bool HasArrow() const;
  int GetItemCount(uint8_t id, int16_t durability) const override;
  bool CanPutToInventory(const ItemStack& stack) const override;

  // ---- Taking and storing ----
  bool AddItemStackToInventory(ItemStack& stack) override;
  Entity* AddOrDrop(ItemStack stack);  // what does not fit falls at the player's feet, and is the answer
  void AddItemStackToHotBar(const SharedStack& stack);
  using IPlayerInventory::DecreaseStackSize;
  void DecreaseStackSize(const ItemStack& component) override;
  bool RemoveItemStackFromInventory(const SharedStack& stack);  // false when it is not this very one's
  void CheckInventoryItems() override;
  using IPlayerInventory::Clear;
  void Clear() override;

  // ---- Armour ----
  static bool IsArmor(const Item& item);
  // The slot in which it is worn; pumpkins are helmets. Throws InvalidOperationError for what cannot be worn.
  static ArmorType GetArmorType(const Item& item);
  // Puts one of the stack on. What was worn before goes into the inventory, or to the player's feet when it is full.
  void WearArmor(const SharedStack& stack);
  void RemoveArmor(const SharedStack& stack, ArmorType type);
  int TotalArmorValue() const;
  void DamageArmor(int damage);

  // ---- Storing; only survival games do it ----
  virtual void Store(PlayerState&) const {}

  // ---- Digging ----
  virtual bool CanHarvestBlock(const Block&) const { return false; }
  // Seconds until a block breaks, with what is in the hand. Below zero it never does.
  virtual float GetCurrentToolDigTime(const Block& block) const;

 protected:
  InventoryPlayer(Actor& owner, size_t size) : _owner(owner), _main(size) {}

  Actor& _owner;
  std::vector<SharedStack> _main;
  std::array<SharedStack, 4> _armor;
  std::array<SharedStack, MaxHotBarSize> _hotBar;

 private:
  bool StorePart(ItemStack& stack);

  size_t _hotBarCount = MaxHotBarSize;
  int _currentItemIndex = -1;
  Subscription _wear;  // of the tool in the hand
};

class InventorySurvival : public InventoryPlayer {
 public:
  // With the stacks that were stored.
  InventorySurvival(Actor& owner, const PlayerState& state);
  void Store(PlayerState& state) const override;

  std::string Name() const override;
  bool CanHarvestBlock(const Block& block) const override;
  float GetCurrentToolDigTime(const Block& block) const override;

 private:
  float GetCurrentToolDigModifier(const Block& block) const;
};

class InventoryCreative : public InventoryPlayer {
 public:
  explicit InventoryCreative(Actor& owner);
  std::string Name() const override { return _name; }

 private:
  std::string _name;
};
