// The loading screen while a world opens: its progress, its labels and its Cancel button; or, in their place, the
// message why the world does not open.
#pragma once

#include "engine/scene/Component.h"

class Game;

class Loading : public Component {
 public:
  explicit Loading(Game& game) : _game(game) {}

  void OnCreated() override;

 private:
  void ShowProgress(int percent);
  void ProgressBarOnCancelButtonClicked();
  void Finish();
  Routine TellWhyNotOpen();

  Game& _game;
  int _startProgress = 0;  // how far the menu has come
  bool _isCancelled = false;
};
