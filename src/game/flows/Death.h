// Being hurt and dying, in survival. The death window stays until the player has taken one of the ways on: up again
// where he fell, for a resurrection of the wallet; back at his bed or the start of the world; or out to the menu. From
// the store he comes back to it. The clock runs on meanwhile.
#pragma once

#include "engine/scene/Answer.h"
#include "engine/scene/Component.h"
#include "store/items/StoreItem.h"

class Game;
class HUD;
class Leaving;
class PlayState;

class Death : public Component {
 public:
  Death(Game& game, HUD& hud, PlayState& playState, Leaving& leaving)
      : _game(game), _hud(hud), _playState(playState), _leaving(leaving) {}

  void OnCreated() override;

 private:
  void OnPlayerDamaged();
  Routine OnPlayerDie();
  Answer<bool> ShowStore(StoreItemType type);  // given when it closes
  Routine Respawn();

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  Leaving& _leaving;
  RoutineHandle _choosing;
};
