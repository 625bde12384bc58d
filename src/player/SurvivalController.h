// Drops items into the world: all that the player carries on dying, what the player throws away, and what creatures
// leave or give.
//
//   auto& survival = game.Add<SurvivalController>(player);         // in survival games only
//   Listen(survival.PlayerDie, [this] { ShowDeath(); });
#pragma once

#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "world/items/ItemStack.h"

class Player;

class SurvivalController : public Component {
 public:
  explicit SurvivalController(Player& player) : _player(player) {}

  Event<> PlayerDie;  // and has lost everything

  // Throws one of the player's stacks ahead.
  void ThrowAway(const SharedStack& stack);

  void OnCreated() override;

 private:
  void OnPlayerDied();
  void Throw(const ItemStack& stack, Vector3 impulse);
  Vector3 ThrowVector() const;

  Player& _player;
};
