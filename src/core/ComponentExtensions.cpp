/*
 * Each delay ends in one small coroutine, which the component runs and which calls the action once
 * its wait is over.
 */
#include "core/ComponentExtensions.h"

#include <utility>

namespace {

// Both are taken by value: the coroutine outlives the call that started it, so references would
// dangle.
Routine RunAfter(Wait wait, std::function<void()> action) {
  co_await std::move(wait);
  action();
}

}  // namespace

void ComponentExtensions::DelayedStart(Component& component, std::function<void()> action, float seconds) {
  DelayedStart(component, std::move(action), Seconds(seconds));
}

void ComponentExtensions::DelayedStart(Component& component, std::function<void()> action, Wait wait) {
  component.Start(RunAfter(std::move(wait), std::move(action)));
}

void ComponentExtensions::DelayedStartPause(Component& component, std::function<void()> action, float seconds) {
  if (seconds <= 0) return action();
  DelayedStart(component, std::move(action), RealSeconds(seconds));
}
