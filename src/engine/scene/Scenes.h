// The scenes of the game by name. A scene is a function that builds its objects in a written order, so who is created
// first is visible in one place.
//
//   Scenes::Register("Menu", BuildMenu);
//   Scenes::Load("Menu");
//
// A load takes effect between two frames. In one that replaces everything, each object that is not marked to survive is
// destroyed before the first new one is created; `Leaving` is raised before that, so that worker threads can be stopped
// and joined while what their tasks touch is still there.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Errors.h"
#include "engine/Event.h"
#include "engine/scene/SceneObject.h"

// A load that was asked for.
class SceneLoad {
 public:
  SceneLoad() = default;
  bool IsDone() const;
  // Lets a load go on that was held back.
  void Release();

  struct State;
  explicit SceneLoad(std::shared_ptr<State> state) : _state(std::move(state)) {}

 private:
  std::shared_ptr<State> _state;
};

Wait EndOf(SceneLoad load);

namespace Scenes {

void Register(std::string name, std::function<void()> build);

SceneLoad Load(std::string_view name);  // in place of everything
SceneLoad LoadInAddition(std::string_view name);
// Takes the place of everything once it is released.
SceneLoad LoadHeldBack(std::string_view name);

// The scene that was last loaded in place of everything.
const std::string& ActiveName();

extern Event<>& Leaving;

// The objects without a parent, and the first object of a name in all scenes; inactive ones too.
const std::vector<SceneObject*>& Roots();
SceneObject* Find(std::string_view name);

// The one active component of the type in all scenes; none when there is none. Several are an InvalidOperationError.
template <typename T>
T* FindOnly();

// The engine's call between two frames.
void RunDueLoads();

}  // namespace Scenes

template <typename T>
T* Scenes::FindOnly() {
  T* only = nullptr;
  std::vector<T*> all;
  for (const SceneObject* root : Roots()) root->FindAllInChildren(all);
  for (T* component : all) {
    if (!component->IsActive()) continue;
    if (only) throw InvalidOperationError("More than one is active where only one may be");
    only = component;
  }
  return only;
}
