// All that is in the scene "Empty". The menu loads that one, so that its own memory is free before a world opens; the
// loader then adds the scene "Game", and goes when the game is ready.
#pragma once

#include "engine/scene/Component.h"

class GameSceneLoader : public Component {
 public:
  // A second one beside the first is an InvalidOperationError.
  GameSceneLoader();
  static void Destroy();  // without a loader this is only logged

  void OnCreated() override { _instance = this; }
  void OnStarted() override;

 private:
  static inline Handle<GameSceneLoader> _instance;
};

void BuildEmptyScene();
