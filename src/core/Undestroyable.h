// Nothing in the game uses this yet.
// Keeps its object through all changes of scene. The first one stays; later ones destroy their objects.
#pragma once

#include "engine/Handle.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

class Undestroyable : public Component {
 public:
  void OnStarted() override {
    if (_instance) return Object().Destroy();
    _instance = this;
    Object().SurviveSceneChanges();
  }

 private:
  static inline Handle<Undestroyable> _instance;
};
