// The menu behind the HUD's menu button and the back key, and where it leads: the options, the way out and, in a room,
// the players list and the reports on a player or the map. A single player's clock stands still meanwhile.
#pragma once

#include "engine/scene/Component.h"

class HUD;
class Leaving;
class PlayState;

class PauseMenu : public Component {
 public:
  PauseMenu(HUD& hud, PlayState& playState, Leaving& leaving) : _hud(hud), _playState(playState), _leaving(leaving) {}

  // Not for a player who is dead or leaving, and not a second time.
  void MenuButtonOnClick();

  void OnCreated() override;

 private:
  Routine Pause();
  Routine ChangeOptions();
  Routine ListPlayers();
  Routine ReportTheMap();
  void TellOfLostReport();

  HUD& _hud;
  PlayState& _playState;
  Leaving& _leaving;
  RoutineHandle _choosing, _listing;
};
