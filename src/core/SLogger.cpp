#include "core/SLogger.h"

#include <atomic>

#include <fmt/format.h>

#include "core/LogContainer.h"
#include "engine/Errors.h"
#include "engine/Log.h"

namespace {

using enum LogComponents;

std::atomic<bool> isEnabled = false;
std::atomic<LogComponents> enabledComponents =
    Network | Warnings | Errors | Exceptions | SocialAuth | Store | CrossAdsConfiguration;
std::atomic<IProblemReportSender*> reportSender = nullptr;

std::string_view NameOf(LogComponents component) {
  switch (component) {
    case None:
      return "None";
    case Map:
      return "Map";
    case Mobs:
      return "Mobs";
    case Network:
      return "Network";
    case Blocks:
      return "Blocks";
    case GUI:
      return "GUI";
    case Light:
      return "Light";
    case Player:
      return "Player";
    case Environment:
      return "Environment";
    case IO:
      return "IO";
    case Ads:
      return "Ads";
    case Messages:
      return "Messages";
    case Warnings:
      return "Warnings";
    case Errors:
      return "Errors";
    case Exceptions:
      return "Exceptions";
    case SocialAuth:
      return "SocialAuth";
    case Store:
      return "Store";
    case FingerGestures:
      return "FingerGestures";
    case Events:
      return "Events";
    case CrossAdsConfiguration:
      return "CrossAdsConfiguration";
    case All:
      return "All";
  }
  return "Several";
}

bool IsPrinted(LogComponents component) {
  return isEnabled && (static_cast<int32_t>(enabledComponents.load()) & static_cast<int32_t>(component)) != 0;
}

void Keep(LogComponents component, std::string_view text) {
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
  Keep(component, Describe(exception));
}
void SLogger::LogException(const std::exception& exception) {
  LogException(Exceptions, exception);
}

void SLogger::LogForcibly(std::string_view text) {
  Log::Info(text);
}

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
    sender->SendProblemReport(fromEmail, message, type, LogContainer::Dump(), "", "");
  }
}

void SLogger::SendAutoProblemReport(const std::string& reason) {
  SendProblemReport("", " " + reason, ProblemReportType::Auto);
}
