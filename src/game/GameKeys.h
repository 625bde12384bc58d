// Keys that stand for the buttons on the screen: W, A, S and D walk, Space jumps or rises, Shift sneaks or sinks, F
// flies, 1 to 9 and the wheel choose from the hot bar. Escape belongs to the player's input.
#pragma once

#include "engine/Maths.h"
#include "engine/scene/Component.h"

class GameActions;
class Player;
class PlayerInput;

class GameKeys : public Component {
 public:
  GameKeys(PlayerInput& input, GameActions& actions, Player& player)
      : _input(input), _actions(actions), _player(player) {}

  void OnInput() override;

 private:
  void Walk();
  void ChooseItem();

  PlayerInput& _input;
  GameActions& _actions;
  Player& _player;
  Vector2 _way{0};
  bool _jumps = false, _sneaks = false;
};
