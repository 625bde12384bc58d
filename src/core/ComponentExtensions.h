// Runs a callback later, on the main thread, unless the component is destroyed or switched off before.
//
//   ComponentExtensions::DelayedStart(*this, [this] { Close(); }, 0.5f);
#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace ComponentExtensions {

// After seconds of frame time, or after any other wait; in a later frame at the earliest.
void DelayedStart(Component& component, std::function<void()> action, float seconds);
void DelayedStart(Component& component, std::function<void()> action, Wait wait);

// After seconds of real time; at once when there are none.
void DelayedStartPause(Component& component, std::function<void()> action, float seconds);

}  // namespace ComponentExtensions
