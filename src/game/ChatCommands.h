// What a developer types after the slash key, in survival games while debug mode is on:
//
//   /spawn cow           a creature, where the player stands
//   /giveme 1            a full stack of that item
//   /giveme 35 4         one, with that durability
//   /giveme 20 35 4      that many
//   /hunger              half of the food
#pragma once

#include <string_view>

#include "engine/scene/Component.h"

class Game;
class HUD;
class Player;
class PlayState;

class ChatCommands : public Component {
 public:
  ChatCommands(Game& game, HUD& hud, PlayState& playState) : _game(game), _hud(hud), _playState(playState) {}

  // A command that makes no sense is logged; any other text is ignored.
  static void Run(std::string_view text, Player& player);

  void OnCreated() override;

 private:
  Routine NewMessageWndShow();

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  RoutineHandle _typing;
};
