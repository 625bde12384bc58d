/*
 * Gathers evidence during a long play and judges it when asked. The log pushes errors into
 * ErrorWatch, which keeps the first until Check throws it in the caller's thread. MemoryWatch
 * stores readings of HeapKilobytes and compares them only at Check. VisitWatch compares what each
 * Look sees with what the one before saw, so its counts are only as fine as the calls are
 * frequent.
 */
#include "driver/Watches.h"

#include <fmt/ranges.h>
#include <malloc.h>

#include <algorithm>
#include <array>

#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "driver/BackingOut.h"
#include "driver/GameSteps.h"
#include "driver/ServerSteps.h"
#include "engine/Log.h"
#include "game/Game.h"
#include "net/Multiplayer.h"
#include "ui/Window.h"

// Being weak, the symbol is null unless a sanitizer is linked in, which is what HeapKilobytes
// tests before it calls.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

int HeapKilobytes() {
  if (__sanitizer_get_current_allocated_bytes) return int(__sanitizer_get_current_allocated_bytes() / 1024);
  const struct mallinfo2 heap = mallinfo2();
  // Large blocks are mapped outside the heap proper and counted apart, so both figures are needed
  // for the whole.
  return int((heap.uordblks + heap.hblkhd) / 1024);
}

// ---- Errors ----

static bool IsOfALostLink(const std::string& error) {
  constexpr std::string_view kBeginnings[] = {
      "W>Network: Failed to connect server",
      "W>Network: error: ",
      "W>Network: The connection to",
      "W>Network: The server has closed",
      "W>Network: The server does not answer",
      "W>Ads: ERROR: ",
      "W>Ads: Missing property bannerBackgroundColor",  // the built-in rules have none

      "W>Errors: Error during get request",
      "W>Errors: The transfer of a world failed",
      "The problem report was not sent"};
  // Only the beginnings are compared, so the address or reason that follows in the message does
  // not matter.
  return std::ranges::any_of(kBeginnings, [&](std::string_view beginning) { return error.starts_with(beginning); });
}

// The handler keeps a pointer to this object, so the watch must stay where it was made. The lock
// is there because tasks may log from other threads.
ErrorWatch::ErrorWatch() {
  _log = Log::Written.Subscribe([this](Log::Kind kind, const std::string& text, const std::string&) {
    const std::lock_guard lock(_mutex);
    // Later errors are dropped, as they often follow from the first. Nothing clears it, so every
    // further Check throws the same one.
    if (kind == Log::Kind::Error && _first.empty() && !IsOfALostLink(text)) _first = text;
  });
  Check();
}

void ErrorWatch::Check() {
  // The log is turned on again before the test, so that errors after this call are heard even if
  // the switch was off.
  SLogger::SetEnabled(true);
  SLogger::SetEnabledComponents(LogComponents::None);
  const std::lock_guard lock(_mutex);
  if (!_first.empty()) throw Error("The game has logged an error: " + _first);
}

// ---- Memory ----

std::string MemoryWatch::Check() const {
  constexpr size_t kQuarters = 4, kFewestInAQuarter = 3;
  constexpr int kNoise = 2048;  // KB
  const size_t length = _samples.size() / kQuarters;
  // Twelve samples are the fewest that can be judged: four quarters of three.
  if (length < kFewestInAQuarter) return "too few samples";
  std::array<int, kQuarters> least{};
  for (size_t i = 0; i < kQuarters; ++i) {
    // The quarters are counted from the end, so a remainder falls off the start: of 14 samples the
    // first two are left out and each quarter has three.
    const auto first = _samples.end() - ptrdiff_t((kQuarters - i) * length);
    least[i] = *std::min_element(first, first + ptrdiff_t(length));
  }
  Log::Info(fmt::format("SAMPLES {}", fmt::join(_samples, " ")));
  const std::string text = fmt::format("{} KB", fmt::join(least, ", "));
  // A step is level if the least rises by less than 2048 KB, or falls. One such step among the
  // three is enough: 50000, 53000, 53500, 60000 passes because of the middle one.
  const auto isLevel = [](int before, int after) { return after - before < kNoise; };
  if (std::ranges::adjacent_find(least, isLevel) == least.end()) Log::Info("Memory keeps growing: " + text);
  return text;
}

// ---- Visits ----

void VisitWatch::Look() {
  // Situations go into the same set as window names; their parentheses keep the two apart.
  std::set<std::string> present;
  for (const Window* window : Window::AllShown()) present.insert(window->Object().Name());
  if (IsLinkLost()) present.insert("(lost link)");
  if (IsInAWorld() && !Globals::IsMultiplayerMode) present.insert(Globals::IsSurvival() ? "(survival)" : "(creative)");
  if (IsInAWorld() && Globals::IsMultiplayerMode) {
    const Multiplayer& session = Multiplayer::Instance();
    present.insert(Playing().IsReadOnly() ? "(read-only room)" : "(room)");
    if (!session.Enemies().empty()) present.insert("(company)");
    if (!session.IsConnected()) present.insert("(room without a link)");
  }
  // The bool adds 1 only if the name was absent at the last Look: a window seen in ten Looks
  // running counts once, and again after a Look without it. One that closes and reopens between
  // two Looks goes unnoticed.
  for (const std::string& name : present) _visits[name] += !_present.contains(name);
  _present = std::move(present);
}

std::string VisitWatch::Describe() const {
  std::vector<std::string> visited, missed;
  for (const auto& [name, count] : _visits) visited.push_back(fmt::format("{} {}", name, count));
  for (const std::string& kind : Window::Kinds()) {
    // Only kinds of windows can be listed as missed. A situation in parentheses that never came up
    // is simply absent from the visited ones.
    if (!_visits.contains(kind)) missed.push_back(kind);
  }
  return fmt::format("Visited: {}\nNever: {}", fmt::join(visited, ", "), fmt::join(missed, ", "));
}
