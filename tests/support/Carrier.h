// Somebody who only carries things, for windows that show an inventory where there is no world.
#pragma once

#include <memory>

#include "core/settings/Globals.h"
#include "engine/Errors.h"
#include "player/InventoryPlayer.h"
#include "storage/PlayerState.h"

// Owns an inventory and answers the rest of what an Actor is asked with fixed values; effects and
// food given to it are dropped.
class Carrier : public Actor {
 public:
  // Sets the global game type and leaves it so after its end. Any type but Survival gets the
  // creative inventory. While that is being built `_inventory` is still null, so its constructor
  // must not call Inventory() on the carrier.
  explicit Carrier(GameType type) {
    Globals::GameType = type;
    if (type == GameType::Survival) {
      _inventory = std::make_unique<InventorySurvival>(*this, PlayerState());
    } else {
      _inventory = std::make_unique<InventoryCreative>(*this);
    }
  }

  InventoryPlayer& Inventory() override { return *_inventory; }
  void SetCurrentItem(SharedStack stack) override { _inventory->SetCurrentItem(std::move(stack)); }

  Entity& Body() override { throw InvalidOperationError("A carrier has no body"); }
  CardinalDirections GetPlayerDirection() const override { return CardinalDirections::North; }
  float Yaw() const override { return 0; }
  int FoodLevel() const override { return 0; }
  void SetFoodLevel(int) override {}
  float FoodSaturationLevel() const override { return 0; }
  void SetFoodSaturationLevel(float) override {}
  void AddPotionEffect(const PotionEffect&) override {}
  void CurePotionEffects(const ItemStack&) override {}

 private:
  std::unique_ptr<InventoryPlayer> _inventory;
};
