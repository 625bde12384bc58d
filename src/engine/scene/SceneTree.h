// All that lives in the scene, and the calls a frame makes to it. For the engine itself; the game uses SceneObject and
// Scenes.
#pragma once

#include <vector>

#include "engine/Errors.h"
#include "engine/scene/SceneObject.h"

class SceneTree {
 public:
  // The objects without a parent, in order.
  static const std::vector<SceneObject*>& Roots();

  // ---- In each frame ----
  static void StartNewComponents();
  static void RunPhase(FramePhase phase);
  static void DestroyWhatIsDue();  // after SceneObject::DestroyAfter
  static void FreeDestroyed();

  // ---- Now and then ----
  template <typename Call>  // void(Component&), for every active component
  static void TellAll(Call call);
  // Destroys all objects but those marked to survive.
  static void DestroyScene();
  static void DestroyAll();

 private:
  friend class SceneObject;
  friend class Component;
  static std::vector<SceneObject*>& Siblings(SceneObject* parent);
  static std::vector<Component*> AllComponents();
  // Tells a component whether it takes part in frames, when that has changed.
  static void Refresh(Component& component);
  static void EndLives(const std::vector<SceneObject*>& destroyed);
  static void EndLives(const std::vector<Component*>& components);
  static void Remove(Component& component);
  static void DestroyAt(double seconds, SceneObject& object);
};

template <typename Call>
void SceneTree::TellAll(Call call) {
  for (Component* component : AllComponents()) {
    if (component->IsActive()) RunGuarded([&] { call(*component); });
  }
}
