/*
 * Sends messages to two places: the printed log, guarded by a switch and a mask of components, and
 * LogContainer, guarded by the sender's AccumulateLogs. Ordinary messages and warnings must pass
 * the first guard before the second is asked, while errors, exceptions and LogToReport ask the two
 * separately. Switch, mask and sender are separate atomics, so any thread may change one, but
 * changing two isn't a single step.
 */
#include "core/log/SLogger.h"

#include <atomic>
#include <utility>

#include <fmt/format.h>

#include "core/log/LogContainer.h"
#include "engine/Errors.h"
#include "engine/Log.h"

namespace {

using enum LogComponents;

std::atomic<bool> isEnabled = false;
// Messages isn't in this mask, so Log(text) without a component stays silent until
// SetEnabledComponents adds it.
std::atomic<LogComponents> enabledComponents =
    Network | Warnings | Errors | Exceptions | SocialAuth | Store | CrossAdsConfiguration;
std::atomic<IProblemReportSender*> reportSender = nullptr;

// A new component needs a row here, or NameOf calls it "Several", as it does a mask such as Map |
// Mobs.
constexpr std::pair<LogComponents, std::string_view> kNames[] = {
    {None, "None"},
    {Map, "Map"},
    {Mobs, "Mobs"},
    {Network, "Network"},
    {Blocks, "Blocks"},
    {GUI, "GUI"},
    {Light, "Light"},
    {Player, "Player"},
    {Environment, "Environment"},
    {IO, "IO"},
    {Ads, "Ads"},
    {Messages, "Messages"},
    {Warnings, "Warnings"},
    {Errors, "Errors"},
    {Exceptions, "Exceptions"},
    {SocialAuth, "SocialAuth"},
    {Store, "Store"},
    {FingerGestures, "FingerGestures"},
    {Events, "Events"},
    {CrossAdsConfiguration, "CrossAdsConfiguration"},
    {All, "All"},
};

std::string_view NameOf(LogComponents component) {
  for (const auto& [known, name] : kNames) {
    if (known == component) return name;
  }
  return "Several";
}

// One shared bit is enough for a combined mask. None has no bits and never passes; All, being -1,
// passes unless the enabled mask is empty.
bool IsPrinted(LogComponents component) {
  return isEnabled && (static_cast<int32_t>(enabledComponents.load()) & static_cast<int32_t>(component)) != 0;
}

void Keep(LogComponents component, std::string_view text) {
  // Read once, so that the null check and the call use the same pointer even if another thread
  // replaces the sender.
  IProblemReportSender* sender = reportSender;
  if (sender && sender->AccumulateLogs()) LogContainer::EnqueueLog(NameOf(component), text);
}

}  // namespace

bool SLogger::Enabled() {
  return isEnabled;
}
void SLogger::SetEnabled(bool enabled) {
  isEnabled = enabled;
}
LogComponents SLogger::EnabledComponents() {
  return enabledComponents;
}
void SLogger::SetEnabledComponents(LogComponents components) {
  enabledComponents = components;
}

void SLogger::Log(LogComponents component, std::string_view text) {
  if (!IsPrinted(component)) return;
  Log::Info(fmt::format("S>{}: {}", NameOf(component), text));
  Keep(component, text);
}
void SLogger::Log(std::string_view text) {
  Log(Messages, text);
}

void SLogger::LogToReport(LogComponents component, std::string_view message) {
  Keep(component, message);
  if (IsPrinted(component)) Log::Info(fmt::format("S>{}: {}", NameOf(component), message));
}

void SLogger::LogWarning(LogComponents component, std::string_view text) {
  if (!IsPrinted(component)) return;
  Log::Warning(fmt::format("W>{}: {}", NameOf(component), text));
  Keep(component, text);
}
void SLogger::LogWarning(std::string_view text) {
  LogWarning(Warnings, text);
}

void SLogger::LogError(LogComponents component, std::string_view text) {
  if (isEnabled) Log::Error(fmt::format("W>{}: {}", NameOf(component), text));
  Keep(component, text);
}
void SLogger::LogError(std::string_view text) {
  LogError(Errors, text);
}

void SLogger::LogException(LogComponents component, const std::exception& exception) {
  std::string trace = CurrentTrace();
  if (isEnabled) Log::Error(fmt::format("S>{}: {}\n{}", NameOf(component), exception.what(), trace));
  // The kept entry holds the description only; the trace goes just to the printed text.
  Keep(component, Describe(exception));
}
void SLogger::LogException(const std::exception& exception) {
  LogException(Exceptions, exception);
}

void SLogger::LogForcibly(std::string_view text) {
  Log::Info(text);
}

// Must match the conditions in Log and LogToReport, or lazy texts would be lost or built for
// nothing.
bool SLogger::WouldWrite(LogComponents component, bool appendLog) {
  if (IsPrinted(component)) return true;
  IProblemReportSender* sender = reportSender;
  return appendLog && sender && sender->AccumulateLogs();
}

void SLogger::SetProblemReportSenderInstance(IProblemReportSender* sender) {
  reportSender = sender;
}

void SLogger::SendProblemReport(const std::string& fromEmail, const std::string& message, ProblemReportType type) {
  if (IProblemReportSender* sender = reportSender) {
    // The dump is complete before the sender is called, so what the sender logs is no longer
    // turned away by it.
    sender->SendProblemReport(fromEmail, message, type, LogContainer::Dump(), "", "");
  }
}

void SLogger::SendAutoProblemReport(const std::string& reason) {
  SendProblemReport("", " " + reason, ProblemReportType::Auto);
}
