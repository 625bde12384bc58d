// A bird that flutters down instead of falling and, in survival games, lays an egg every five to ten minutes.
#pragma once

#include "entities/mobs/AnimalEntity.h"

class Chicken : public AnimalEntity {
 public:
  explicit Chicken(const MobKind& kind);

  void LayEgg();

  std::vector<ItemStack> GetResources() const override;
  void OnLivingUpdate() override;

 private:
  int _ticksToEgg;  // not stored
};
