/*
 * Calls the work again after a DiskError, so the work must bear being started anew over what a
 * failed try left.
 */
#include "engine/platform/AskDisk.h"

#include <fmt/format.h>

#include <chrono>
#include <thread>

#include "engine/Errors.h"
#include "engine/Log.h"

void AskDisk(const std::function<void()>& work) {
  constexpr auto kPause = std::chrono::milliseconds(100);
  // Counting from 5 down to 0 makes six tries with five pauses between them.
  for (int triesLeft = 5;; --triesLeft) {
    try {
      return work();
    } catch (const DiskFullError&) {
      throw;
    } catch (const DiskError& error) {
      if (triesLeft == 0) throw;
      Log::Warning(fmt::format("{}. The game tries again.", error.what()));
    }
    std::this_thread::sleep_for(kPause);
  }
}
