// The player as items and blocks see it, given along with each use.
#pragma once

#include <cstdint>
#include <span>

#include "core/maths/Directions.h"
#include "world/items/IInventory.h"

class Entity;
struct PotionEffect;

// What the player carries. The hot bar holds the very stacks of the main slots.
class IPlayerInventory : public IInventory {
 public:
  virtual SharedStack CurrentItem() const = 0;  // what is in the hand, or none
  virtual int CurrentItemIndex() const = 0;     // its place in the hot bar, or -1
  virtual std::span<SharedStack> HotBar() = 0;

  // Clears every slot whose stack is used up, and tells who shows them.
  virtual void CheckInventoryItems() = 0;

  // ---- For recipes ----
  // The durability counts for items with subtypes only.
  virtual int GetItemCount(uint8_t id, int16_t durability) const = 0;
  virtual bool CanPutToInventory(const ItemStack& stack) const = 0;
  // Stores what fits; the rest stays in the stack.
  virtual bool AddItemStackToInventory(ItemStack& stack) = 0;
  // Takes the component's count of its item out of the main slots.
  virtual void DecreaseStackSize(const ItemStack& component) = 0;
  using IInventory::DecreaseStackSize;
};

class Actor {
 public:
  virtual ~Actor() = default;

  virtual Entity& Body() = 0;
  virtual CardinalDirections GetPlayerDirection() const = 0;
  virtual float Yaw() const = 0;  // degrees

  virtual IPlayerInventory& Inventory() = 0;
  // Takes the stack into the hand.
  virtual void SetCurrentItem(SharedStack stack) = 0;

  // ---- Eating ----
  virtual int FoodLevel() const = 0;  // 0 to 20
  virtual void SetFoodLevel(int level) = 0;
  virtual float FoodSaturationLevel() const = 0;
  virtual void SetFoodSaturationLevel(float level) = 0;
  virtual void AddPotionEffect(const PotionEffect& effect) = 0;  // and tells who shows it
  virtual void CurePotionEffects(const ItemStack& cure) = 0;
};

// Takes one item off the stack in the hand.
void UseUpCurrentItem(Actor& actor);
