// Keys that stand for the buttons on the screen, and work only when those do: W, A, S and D walk, Space jumps or rises,
// Shift sneaks or sinks, F flies, 1 to 8 and the wheel choose from the hot bar, E is the bag, T or Return the chat of a
// room, and / the commands of debug mode. Escape belongs to the windows, and to BackKey.
#pragma once

#include "engine/Maths.h"
#include "engine/scene/Component.h"

class GameActions;
class HUD;
class PlayerInput;

class GameKeys : public Component {
 public:
  GameKeys(PlayerInput& input, GameActions& actions, HUD& hud) : _input(input), _actions(actions), _hud(hud) {}

  void OnInput() override;

 private:
  void PressHotBar();
  void Walk();
  void TurnWheel();
  void OpenChat();

  PlayerInput& _input;
  GameActions& _actions;
  HUD& _hud;
  Vector2 _way{0};
  bool _jumps = false, _sneaks = false;
};
