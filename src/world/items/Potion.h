// Effects that last a while: hunger and poison.
//
//   std::erase_if(effects, [&](PotionEffect& effect) { return !effect.OnUpdate(body); });      // once a game tick
//
// Main thread only.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Maths.h"

class Entity;
class ItemStack;

// Who can have effects: living entities are this beside Entity.
class PotionTarget {
 public:
  virtual ~PotionTarget() = default;
  virtual int Health() const = 0;
  virtual bool DamageEntity(int damage, Entity* source) = 0;
  virtual void AddFoodExhaustion(float) {}  // players get hungry
};

struct Potion {
  enum Id : uint8_t { Hunger = 1, Poison = 2 };

  uint8_t id;
  const char* name;  // the key of its text
  Vector4 color;     // of its particles: red, green, blue, alpha

  std::string Name() const;

  // None for an id without a potion.
  static const Potion* GetPotion(uint8_t id);
};

struct PotionEffect {
  uint8_t potionId = 0;
  int duration = 0;       // game ticks left
  uint8_t amplifier = 0;  // 0 for the weakest

  // Takes the stronger, or else the longer, of this and another effect of the same potion.
  void Combine(const PotionEffect& other);
  // Milk cures everything.
  static bool IsCurativeItem(const ItemStack& stack);

  // One game tick. False once it has run out, and for a potion that does not exist.
  bool OnUpdate(PotionTarget& target);
};
