/*
 * Connects uncaught exceptions with the problem reports. Install makes the sender first and the
 * listener last, so that a failure finds a sender in place. The atomic flag lets one exception
 * through, from whichever thread comes first.
 */
#include "services/reports/ProblemReportInitializer.h"

#include <algorithm>
#include <atomic>
#include <list>
#include <memory>
#include <utility>

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/text/StringUtils.h"
#include "engine/Completions.h"
#include "engine/Errors.h"
#include "services/reports/ProblemReportSender.h"

namespace {

std::atomic<bool> hasReportedException = false;

void InstallSender() {
  static auto& senders = *new std::list<ProblemReportSender>;  // none ever goes: any thread may be logging
  // A list does not move its elements, so pointers to earlier senders stay valid.
  senders.emplace_back("trnw", std::to_string(Constants::ClientBuildNumber), Constants::ProblemReportServerUrl(),
                       std::make_unique<ProblemReportDataProvider>());
  SLogger::SetProblemReportSenderInstance(&senders.back());
}

bool HoldsAny(const std::string& trace, const std::vector<std::string>& fragments) {
  return std::ranges::any_of(fragments, [&](const std::string& fragment) {
    // An empty fragment is found in every trace and would silence all exceptions.
    return StringUtils::ToLower(trace).find(StringUtils::ToLower(fragment)) != std::string::npos;
  });
}

void OnUncaughtException(const std::string& message, const std::string& trace) {
  // Later exceptions are still logged; harmless ones do not get here and leave the flag alone.
  SLogger::LogError(fmt::format("Exception: {}\n{}", message, trace));
  // The sender would drop a second one, but only after the whole log was copied: perhaps in every frame.
  if (hasReportedException.exchange(true)) return;
  // Posted, because the sender must not be used on the failing thread.
  Completions::Post([] { SLogger::SendAutoProblemReport("Uncaught exception"); });
}

}  // namespace

void ProblemReportInitializer::Install(std::vector<std::string> harmlessTraces) {
  InstallSender();
  hasReportedException = false;
  SetFailureListener([harmless = std::move(harmlessTraces)](const std::string& message, const std::string& trace) {
    if (!HoldsAny(trace, harmless)) OnUncaughtException(message, trace);
  });
}
