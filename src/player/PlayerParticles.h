// What flies about as the player works: chips of the block that he strikes, crumbs of what he eats, and swirls round
// him while a potion works.
//
//   SceneObject::Create("PlayerParticles").Add<PlayerParticles>(player, input, hand);
//
// The chips are those of BlockCrushParticles.
#pragma once

#include <optional>

#include "engine/Handle.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class HeldItem;
class Particles;
class Player;
class PlayerInput;

class PlayerParticles : public Component {
 public:
  PlayerParticles(Player& player, PlayerInput& input, HeldItem& hand);

  void OnCreated() override;
  void OnStarted() override;

 private:
  void Strike();
  Routine ShowCrumbs();
  Routine ShowPotions();

  Handle<Player> _player;
  Handle<PlayerInput> _input;
  Handle<HeldItem> _hand;
  Particles* _crumbs = nullptr;
  Particles* _swirls = nullptr;
  std::optional<Ray> _digRay;  // while the player digs
  RoutineHandle _eating;
};
