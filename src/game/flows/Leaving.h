// Every way out of a world. A single player's is saved. In a room the player says whether he likes it, and may keep it
// among his own worlds; a lost connection leads straight to that offer.
//
// It begins once, and it always ends in the menu: when the world cannot be saved, the player may try again or go.
#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "storage/SavedGame.h"
#include "windows/base/DefaultWnd.h"

class Game;
class HUD;
class PlayState;

// Left tries again, right leaves. The back key does neither: one press too many must not cost a world.
class SaveFailedWnd : public DialogWnd {
 public:
  Answer<Result> Ask(Caption reason);
  void OnBack() override {}
};

class Leaving : public Component {
 public:
  Leaving(Game& game, HUD& hud, PlayState& playState) : _game(game), _hud(hud), _playState(playState) {}

  void QuitToTitle();

  void OnCreated() override;

 private:
  Routine LeaveRoom();
  Routine MultiplayerOnConnectionLost();
  Routine OfferToKeep(Caption message);
  Routine SaveGameRoutine(std::optional<SavedGame> keepAs);
  Routine LoadMenuRoutine();

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  Handle<SaveFailedWnd> _saveFailedWnd;
};
