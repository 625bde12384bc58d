// Ties the HUD to the world: it starts the HUD when the land is there, hands pad, buttons and hot bar to the player's
// actions, and keeps the buttons and the crosshair in the mode that the player is in. What opens a window is a flow's.
#pragma once

#include "engine/scene/Component.h"
#include "world/items/ItemStack.h"

class Game;
class GameActions;
class HUD;

class HudBindings : public Component {
 public:
  HudBindings(Game& game, HUD& hud, GameActions& actions) : _game(game), _hud(hud), _actions(actions) {}

  void OnCreated() override;
  void OnFrame() override { ShowModes(); }

 private:
  void BindControls();
  void BindToolbox();
  void ToolboxOnInitialized();
  void ToolboxOnSelect(const SharedStack& stack, bool isHotkey);
  void HUDSneakBtnOnClick();
  void ShowModes();

  Game& _game;
  HUD& _hud;
  GameActions& _actions;
  bool _isAiming = false;
};
