// The one object that no change of scene destroys: the host of routines and delayed actions that must last. It also
// tells the settings when the game goes to the background and returns.
//
//   Immortal::Instance().Start(DownloadMarket());
//   ComponentExtensions::DelayedStart(Immortal::Instance(), [] { ... }, 0.5f);
#pragma once

#include "engine/Handle.h"
#include "engine/scene/Component.h"

class Immortal : public Component {
 public:
  // Made on first use; it ends with the engine. Main thread only.
  static Immortal& Instance();

  void OnPause(bool paused) override;

 private:
  static inline Handle<Immortal> _instance;
};
