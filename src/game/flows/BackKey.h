// The back key (Escape) in a world with no window open: it opens the pause menu. With one open, the key goes to that
// window's OnBack; see Window.h.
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
