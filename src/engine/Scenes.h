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
#include <string>
#include <string_view>

#include "engine/Event.h"
#include "engine/SceneObject.h"

namespace Scenes {

void Register(std::string name, std::function<void()> build);

void Load(std::string_view name);          // in place of everything
void LoadInAddition(std::string_view name);

// The scene that was last loaded in place of everything.
const std::string& ActiveName();

extern Event<>& Leaving;

// The one active component of the type in all scenes; none when there is none. Several are an InvalidOperationError.
template <typename T>
T* FindOnly();

}  // namespace Scenes
