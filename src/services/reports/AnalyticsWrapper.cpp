/*
 * One flag decides whether events reach the platform's analytics: StartSession sets it, Reset
 * clears it, and LogEvent goes through LogEventWithParameters, so both kinds pass the same check.
 */
#include "services/reports/AnalyticsWrapper.h"

#include "core/log/SLogger.h"
#include "core/settings/PlatformDependentConstants.h"
#include "services/platform/PlatformServices.h"

namespace {

bool isInitialized = false;

}  // namespace

void AnalyticsWrapper::StartSession() {
  try {
    PlatformServices::Get().analytics->Start(
        {.apiKey = PlatformDependentConstants::AnalyticsKey(), .reportsCrashes = true, .logsVerbosely = true});
    // Set last: if the first start throws, the flag stays false and events go on being dropped.
    isInitialized = true;
  } catch (const std::exception& error) {
    SLogger::LogException(error);
  }
}

void AnalyticsWrapper::LogEventWithParameters(const std::string& eventName, const IAnalytics::Parameters& parameters) {
  if (!isInitialized) return;
  try {
    PlatformServices::Get().analytics->Send(eventName, parameters);
  } catch (const std::exception& error) {
    SLogger::LogException(error);
  }
}

void AnalyticsWrapper::LogEvent(const std::string& eventName) {
  LogEventWithParameters("EventName: " + eventName, {});
}

void AnalyticsWrapper::Reset() {
  isInitialized = false;
}
