// Delivers the news of other threads until the condition holds. False when it still does not after a minute.
#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/Completions.h"

inline bool WaitFor(const std::function<bool()>& condition) {
  using namespace std::chrono_literals;
  for (auto end = std::chrono::steady_clock::now() + 60s; std::chrono::steady_clock::now() < end;) {
    Completions::Deliver();
    if (condition()) return true;
    std::this_thread::sleep_for(1ms);
  }
  return false;
}
