// Being hurt and dying, in survival. The death window stays until the player has taken one of the ways on: up again
// where he fell, for a resurrection of the wallet; back at his bed or the start of the world; or out to the menu. From
// the store he comes back to it. The clock runs on meanwhile.
#pragma once

#include "engine/scene/Component.h"

class Game;
class HUD;
class Leaving;
class PlayState;
class Shopping;

class Death : public Component {
 public:
  Death(Game& game, HUD& hud, PlayState& playState, Shopping& shopping, Leaving& leaving)
      : _game(game), _hud(hud), _playState(playState), _shopping(shopping), _leaving(leaving) {}

  void OnCreated() override;

 private:
  void OnPlayerDamaged();
  Routine OnPlayerDie();
  Routine Respawn();

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  Shopping& _shopping;
  Leaving& _leaving;
  RoutineHandle _choosing;
};
