// The back key with no window open: it pauses the game. An open window hears the key itself; see Window.h.
#pragma once

#include "engine/scene/Component.h"

class PauseMenu;
class PlayState;
class Sleep;

class BackKey : public Component {
 public:
  BackKey(PlayState& playState, Sleep& sleep, PauseMenu& pauseMenu)
      : _playState(playState), _sleep(sleep), _pauseMenu(pauseMenu) {}

  void OnCreated() override;

 private:
  void UserInputOnEscapePressed();
  Routine OpenMenu();

  PlayState& _playState;
  Sleep& _sleep;
  PauseMenu& _pauseMenu;
  RoutineHandle _opening;
};
