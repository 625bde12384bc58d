// Opens every window in every language, with and without a banner, and finds what does not fit; see
// support/WindowFaults.h. Each folder registers the fullest state of its windows in a file of its own here:
//
//   const Journey::Steps kWindows([] {
//     Sweep::Add("DieWnd", [] { Window::Make<DieWnd>(Account::Instance()).ShowAt({-12345, 12345}); });
//     Sweep::Add("ChestWnd", [] { OpenAFullChest(); }, {.world = Sweep::World::Survival});
//   });
//
// `show` runs once for each language. It may make windows, show the game's own, and play steps with Journey::Do.
// Afterwards the windows that it showed are hidden. Without a world those that it made are destroyed; in a world they
// stay, since the game may have made them.
#pragma once

#include <functional>
#include <string>

#include "driver/Journey.h"

namespace Sweep {

enum class World { None, Survival, Creative };

struct Options {
  World world = World::None;        // that is open meanwhile; else the scene is empty
  std::function<void()> undo = {};  // takes back what else `show` has changed, such as a setting
};

// The name is the class of the window, which must be shown afterwards; a second state adds a dash: "HUD-left-handed".
// Checked are that window and all others that came with it.
void Add(std::string name, std::function<void()> show, Options options = {});

}  // namespace Sweep
