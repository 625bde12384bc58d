/*
 * Keeps a bounded queue of formatted log lines in memory and joins them into one text on demand.
 * Writers and the dump share one mutex, and a flag turns new entries away while a dump runs, so
 * that they don't wait for it.
 */
#include "core/log/LogContainer.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <deque>
#include <exception>

#include <fmt/format.h>

#include "engine/Errors.h"
#include "engine/Mutex.h"

namespace {

constexpr std::string_view kNewLineSymbol = "║║", kSeparator = "║";

struct Entries {
  Mutex mutex;
  std::deque<std::string> texts GUARDED_BY(mutex);
  std::atomic<bool> isDumping = false;
};

// Never destroyed: threads may log to the very end.
Entries& All() {
  static Entries& entries = *new Entries;
  return entries;
}

// Such as "09:05:07.1234567"; a whole second has no fraction.
std::string TimeOfDay() {
  using namespace std::chrono;
  system_clock::time_point now = system_clock::now();
  time_t seconds = system_clock::to_time_t(now);
  tm local{};
  localtime_r(&seconds, &local);
  // Counts steps of 100 nanoseconds, hence seven digits: 123456789 ns becomes 1234567.
  auto fraction = duration_cast<nanoseconds>(now.time_since_epoch()).count() % 1'000'000'000 / 100;
  std::string text = fmt::format("{:02}:{:02}:{:02}", local.tm_hour, local.tm_min, local.tm_sec);
  return fraction == 0 ? text : text + fmt::format(".{:07}", fraction);
}

}  // namespace

void LogContainer::EnqueueLog(std::string_view componentName, std::string_view message) {
  Entries& all = All();
  if (all.isDumping) return;
  // Formatted before the lock is taken, so that other threads wait only for the push.
  std::string entry = CreateLogEntry(componentName, message);
  const MutexLock lock(all.mutex);
  all.texts.push_back(std::move(entry));
  if (all.texts.size() > MaxQueueCapacity) all.texts.pop_front();
}

std::string LogContainer::Dump() {
  Entries& all = All();
  all.isDumping = true;
  std::string dump;
  try {
    const MutexLock lock(all.mutex);
    // New entries stand at the back, so going backwards puts the newest first.
    for (auto text = all.texts.rbegin(); text != all.texts.rend(); ++text) dump += *text;
  } catch (const std::exception& error) {
    dump = std::string("Caught exception while dumping LogBuilder: ") + error.what() + "\n" + CurrentTrace();
  }
  // Reached after a caught exception too; otherwise EnqueueLog would drop everything from then on.
  all.isDumping = false;
  return dump;
}

std::string LogContainer::CreateLogEntry(std::string_view componentName, std::string_view message) {
  return fmt::format("{}{}{}{}\t\t{}{}\n", kNewLineSymbol, TimeOfDay(), kSeparator, componentName, kSeparator, message);
}
