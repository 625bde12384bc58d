// Passes the frame on to the few objects that are no components, and tells when its scene ends. One at a time, added to
// the scene before whatever listens:
//
//   _update = ScriptHost::Instance()->OnUpdate.Subscribe([this] { Refresh(); });
#pragma once

#include "engine/Event.h"
#include "engine/scene/Component.h"

class ScriptHost : public Component {
 public:
  static ScriptHost* Instance() { return _instance; }

  Event<> OnUpdate;
  Event<> OnDestroying;

  void OnCreated() override;
  void OnFrame() override { OnUpdate.Raise(); }
  void OnDestroyed() override;

 private:
  static inline ScriptHost* _instance = nullptr;
};
