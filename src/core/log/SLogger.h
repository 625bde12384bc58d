// The game's log. Every message belongs to a component and is printed only in debug mode and, unless it is an error,
// only while its component is enabled. Apart from that, entries are kept for problem reports, see LogContainer.
//
//   SLogger::Log(LogComponents::Map, "Window moved");
//   SLogger::Log(LogComponents::IO, [&] { return Describe(everyFile); });    // built only when someone reads it
//   SLogger::LogError("No such recipe");
//
// Any thread.
#pragma once

#include <concepts>
#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "core/log/ProblemReport.h"

// Flags: one bit each, so that they make a mask.
enum class LogComponents : int32_t {
  None = 0,
  Map = 1 << 0,
  Mobs = 1 << 1,
  Network = 1 << 2,
  Blocks = 1 << 3,
  GUI = 1 << 4,
  Light = 1 << 5,
  Player = 1 << 6,
  Environment = 1 << 7,
  IO = 1 << 8,
  Ads = 1 << 9,
  Messages = 1 << 10,
  Warnings = 1 << 11,
  Errors = 1 << 12,
  Exceptions = 1 << 13,
  SocialAuth = 1 << 15,
  Store = 1 << 16,
  FingerGestures = 1 << 17,
  Events = 1 << 18,
  CrossAdsConfiguration = 1 << 19,
  All = -1,
};
constexpr LogComponents operator|(LogComponents a, LogComponents b) {
  return static_cast<LogComponents>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

namespace SLogger {

// ---- What is printed ----
bool Enabled();
void SetEnabled(bool enabled);
LogComponents EnabledComponents();
void SetEnabledComponents(LogComponents components);

// ---- Messages ----
// Kept when printed; LogToReport keeps it in any case.
void Log(LogComponents component, std::string_view text);
void Log(std::string_view text);
void LogToReport(LogComponents component, std::string_view message);

// Kept when printed.
void LogWarning(LogComponents component, std::string_view text);
void LogWarning(std::string_view text);

// Always kept, and printed whenever logging is on.
void LogError(LogComponents component, std::string_view text);
void LogError(std::string_view text);
void LogException(LogComponents component, const std::exception& exception);  // inside its catch, for the trace
void LogException(const std::exception& exception);

// Always printed as it is, never kept.
void LogForcibly(std::string_view text);

// For texts that cost something: built only when printed or kept. With `appendLog` it is kept in any case.
bool WouldWrite(LogComponents component, bool appendLog);
template <std::invocable Build>
void Log(LogComponents component, Build build, bool appendLog = false) {
  if (!WouldWrite(component, appendLog)) return;
  if (appendLog) {
    LogToReport(component, build());
  } else {
    Log(component, std::string_view(build()));
  }
}

// ---- Problem reports ----
// The sender, or none, must outlive all logging. Entries are kept only while a sender asks for them.
void SetProblemReportSenderInstance(IProblemReportSender* sender);
void SendProblemReport(const std::string& fromEmail, const std::string& message, ProblemReportType type);
void SendAutoProblemReport(const std::string& reason);

}  // namespace SLogger
