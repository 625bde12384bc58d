// Tests wait for results, never for times: on a busy machine any thread may stand still for seconds.
#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/Completions.h"
#include "engine/web/Web.h"

// The Patience::Factor of tests and journeys. A test that waits for a time-out sets it to 1.
constexpr int kPatienceOfTests = 20;

// After so long a result will never come.
#if defined(__SANITIZE_THREAD__) || defined(__SANITIZE_ADDRESS__)
constexpr std::chrono::seconds kLongestWait(300);
#else
constexpr std::chrono::seconds kLongestWait(120);
#endif

// Delivers the news of other threads until the condition holds. False when it never does.
inline bool WaitFor(const std::function<bool()>& condition) {
  using namespace std::chrono_literals;
  for (auto end = std::chrono::steady_clock::now() + kLongestWait; std::chrono::steady_clock::now() < end;) {
    Completions::Deliver();
    if (condition()) return true;
    std::this_thread::sleep_for(1ms);
  }
  return false;
}

// Before a simulated frame: then each answer comes in the frame after its request, however long it really takes.
inline void WaitForTheWeb() {
  while (IsWebBusy()) std::this_thread::sleep_for(std::chrono::microseconds(200));
}
