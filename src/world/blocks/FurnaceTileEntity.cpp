/*
 * Runs a furnace tick by tick: the fire burns down, new fuel is lit if it has gone out, the item
 * cooks, and the block is switched only if the fire differs from the start of the tick. Since
 * refuelling comes before that comparison, a fire fed in time never shows as out.
 */
#include "world/blocks/FurnaceTileEntity.h"

#include <algorithm>

#include "world/blocks/WorkingBlocks.h"
#include "world/items/FurnaceFactory.h"

void FurnaceTileEntity::Restore(int burnTime, int cookTime) {
  _burnTime = _itemBurnTime = std::max(burnTime, 0);
  _cookTime = std::max(cookTime, 0);
}

void FurnaceTileEntity::UpdateEntity(Map& map) {
  bool wasBurning = IsBurning();
  if (wasBurning) {
    --_burnTime;
    NotifyChangeBurnTime.Raise();
  }
  if (_burnTime == 0) Refuel();
  Cook();
  if (IsBurning() != wasBurning) FurnaceBlock::UpdateFurnaceBlockState(IsBurning(), map, WorldPosition());
}

void FurnaceTileEntity::Refuel() {
  SharedStack& fuel = _furnaceItemStacks[Fuel];
  // CanSmelt comes first, so no fuel is spent on nothing. A burn time of 0 leaves before fuel is
  // touched, which may be an empty slot.
  int burnTime = CanSmelt() ? FurnaceFactory::GetItemBurnTime(fuel.get()) : 0;
  if (burnTime == 0) return;
  _burnTime = _itemBurnTime = burnTime;
  NotifyChangeBurnTime.Raise();

  fuel->DecreaseItemCount(1);
  if (fuel->StackSize() == 0) fuel = nullptr;
  MarkChanged();
  NotifySmeltChangeState.Raise();
}

void FurnaceTileEntity::Cook() {
  if (!IsBurning() || !CanSmelt()) {
    _cookTime = 0;
  } else if (++_cookTime >= CookTime) {
    _cookTime = 0;
    SmeltItem();
    MarkChanged();
    NotifySmeltChangeState.Raise();
  }
}

bool FurnaceTileEntity::CanSmelt() const {
  int smelted = FurnaceFactory::GetSmeltedId(_furnaceItemStacks[Source].get());
  const SharedStack& result = _furnaceItemStacks[Result];
  // An empty result slot takes whatever the source makes.
  if (smelted == FurnaceFactory::kNoItem || !result) return smelted != FurnaceFactory::kNoItem;
  bool hasRoom = result->StackSize() < std::min(InventoryStackLimit(), result->MaxStackSize());
  return hasRoom && result->ItemId() == smelted && result->ItemDurability() == 0;
}

// Needs CanSmelt to have held: the source is used unchecked.
void FurnaceTileEntity::SmeltItem() {
  SharedStack &source = _furnaceItemStacks[Source], &result = _furnaceItemStacks[Result];
  if (result) {
    result->IncreaseItemCount(1);
  } else {
    result = FurnaceFactory::GetSmeltingResult(source.get());
  }
  source->DecreaseItemCount(1);
  if (source->StackSize() == 0) source = nullptr;
}
