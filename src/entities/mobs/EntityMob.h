// A monster: it likes the dark. While one sees the player, the player cannot sleep.
#pragma once

#include "entities/mobs/Mob.h"

class EntityMob : public Mob {
 public:
  using Mob::Mob;
  float GetBlockPathWeight(Vector3i cell) const override;
  void OnCreated() override;
};
