// All that is stored of the player; a new one is that of a new world. Main thread only: the stacks are the player's
// own.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "world/items/ItemStack.h"
#include "world/items/Potion.h"

struct PlayerState {
  Vector3 position{0};  // in the scene
  Quaternion rotation{1, 0, 0, 0};
  Vector3 motion{0};      // blocks a tick
  bool isGravity = true;  // false while flying

  int32_t health = 20;
  int16_t foodLevel = 20;
  float foodSaturationLevel = 20;
  float foodExhaustionLevel = 0;
  int32_t foodTimer = 0;
  std::vector<PotionEffect> activeEffects;

  Vector3i spawnWorldPosition;            // blocks of the map
  Vector3i spawnBedPosition{-1, -1, -1};  // this without a bed

  std::array<SharedStack, 36> mainInventory;
  std::array<SharedStack, 4> armorInventory;
  std::array<SharedStack, 9> hotBar;  // the very stacks of main slots
  int32_t currentItem = -1;           // in the hot bar
};
