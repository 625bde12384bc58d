// The slots and the fire of a furnace. One item takes 200 ticks; fuel is taken when the fire is out and there is
// something to smelt. Cooking starts anew after every pause. The block in its cell burns along.
#pragma once

#include <array>

#include "engine/Event.h"
#include "world/blocks/TileEntity.h"
#include "world/items/IInventory.h"

class FurnaceTileEntity : public TileEntity, public IInventory {
 public:
  enum Slot { Source, Fuel, Result };
  static constexpr int CookTime = 200;

  std::string_view Id() const override { return "Furnace"; }
  IInventory* Inventory() override { return this; }
  void UpdateEntity(Map& map) override;

  std::string Name() const override { return "inventory.furnace"; }
  std::span<SharedStack> Contents() override { return _furnaceItemStacks; }

  // ---- The fire, in ticks ----
  int FurnaceBurnTime() const { return _burnTime; }          // still to burn
  int CurrentItemBurnTime() const { return _itemBurnTime; }  // of the whole piece of fuel
  int FurnaceCookTime() const { return _cookTime; }          // that the item has cooked
  bool IsBurning() const { return _burnTime > 0; }
  // As it was stored; the fuel then counts as new.
  void Restore(int burnTime, int cookTime);

  // Whether the source makes something, and the result slot has room for it.
  bool CanSmelt() const;

  Event<> NotifySmeltChangeState;  // the slots changed
  Event<> NotifyChangeBurnTime;    // the gauges changed

 private:
  void Refuel();
  void Cook();
  void SmeltItem();

  std::array<SharedStack, 3> _furnaceItemStacks;
  int _burnTime = 0, _itemBurnTime = 0, _cookTime = 0;
};
