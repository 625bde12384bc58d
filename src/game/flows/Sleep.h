// A tap on a bed in survival. At night, with no monster near, the player lies down, the screen turns black, and he gets
// up at dawn. In one night of twenty a monster that sees him comes close instead, and the night goes on.
#pragma once

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class Game;
class HUD;
class Mob;
class PlayState;

class Sleep : public Component {
 public:
  Sleep(Game& game, HUD& hud, PlayState& playState) : _game(game), _hud(hud), _playState(playState) {}

  bool IsSleeping() const { return _night.IsRunning(); }

  void OnCreated() override;

 private:
  void OnBedClicked(Vector3i bed, int metadata);
  Routine Night(Vector3i bed, int metadata);
  void LieDown(Vector3i bed, int metadata);
  void GetUp();
  bool NeedToWakeUp();
  Mob* GetFirstAggressiveMob() const;

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  RoutineHandle _night;
  Handle<SceneObject> _visitor;  // the monster that comes close; switched off until the player is up
};
