#include "engine/Log.h"

#include <cstdio>
#include <exception>

#ifdef __ANDROID__
#include <android/log.h>
#endif

namespace Log {
namespace {

using Listeners = Event<Kind, const std::string&, const std::string&>;

// Lives as long as the process: static objects may still write while they go.
Listeners& AllListeners() {
  static auto& listeners = *new Listeners;
  return listeners;
}

void Print(Kind kind, const std::string& entry) {
#ifdef __ANDROID__
  static constexpr int kPriorities[] = {ANDROID_LOG_INFO, ANDROID_LOG_WARN, ANDROID_LOG_ERROR};
  __android_log_write(kPriorities[int(kind)], "Tarnwick", entry.c_str());
#else
  static constexpr const char* kNames[] = {"", "Warning: ", "Error: "};
  std::string line = kNames[int(kind)] + entry + "\n";
  std::fwrite(line.data(), 1, line.size(), stderr);  // one call, so that threads do not mix their lines
#endif
}

void Write(Kind kind, std::string_view text, std::string_view trace) noexcept {
  static thread_local bool isTelling = false;
  try {
    std::string message(text), traceText(trace);
    Print(kind, traceText.empty() ? message : message + "\n" + traceText);
    if (isTelling) return;
    isTelling = true;
    try {
      AllListeners().Raise(kind, message, traceText);
    } catch (const std::exception& error) {
      Print(Kind::Error, std::string("A listener of the log failed: ") + error.what());
    } catch (...) {
      Print(Kind::Error, "A listener of the log failed");
    }
    isTelling = false;
  } catch (...) {
    isTelling = false;  // no memory left for an entry: nothing more can be said
  }
}

}  // namespace

Listeners& Written = AllListeners();

void Info(std::string_view text) {
  Write(Kind::Info, text, "");
}
void Warning(std::string_view text) {
  Write(Kind::Warning, text, "");
}
void Error(std::string_view text, std::string_view trace) {
  Write(Kind::Error, text, trace);
}

}  // namespace Log
