// A player on flat land, at simulated time, new and with an empty inventory.
//
//   Camp camp;
//   camp.player.Inventory().AddItemStackToInventory(stone);
//   camp.Tick(20);
#pragma once

#include "core/settings/Globals.h"
#include "entities/mobs/Mount.h"
#include "player/Player.h"
#include "support/Meadow.h"
#include "world/items/ItemSet.h"

class HobbyHorse : public Walker, public Mount {
 public:
  SceneEntity& Body() override { return *this; }
  bool IsSaddled() const override { return isSaddled; }
  bool IsBeingRidden() const override { return isRidden; }
  void MountTo(LivingEntity&) override { isRidden = true; }
  void DismountRidingEntity() override { isRidden = false; }
  void Dispose() override {
    RiderMustLeave.Raise();
    Walker::Dispose();
  }
  bool isSaddled = false, isRidden = false;
};

class Camp : public Meadow {
 public:
  explicit Camp(GameType type = GameType::Survival, Vector3 feet = {0, kGround, 0}) : player(Player::Make()) {
    Globals::GameType = type;
    PlayerState state;
    state.position = feet;
    state.foodSaturationLevel = PlayerEntity::InitialFoodSaturationLevel;
    player.Restore(state);
    player.SetTakesPart(true);
    clock.Init(1000);  // a new life is protected for the first 100 ticks
  }
  ~Camp() { Globals::GameType = GameType::Survival; }

  InventoryPlayer& Bag() { return player.Inventory(); }
  // Into the inventory and the hand.
  SharedStack Hold(int id, int count = 1) {
    ItemStack stack(ItemSet::Get(static_cast<uint8_t>(id)), static_cast<uint8_t>(count));
    Bag().AddItemStackToInventory(stack);
    SharedStack held = Bag().GetItem(Bag().GetInventorySlotContainItem(id));
    player.SetCurrentItem(held);
    return held;
  }

  Player& player;
};
