// Sends events to the analytics service. They are dropped until a session has started. Nothing here throws.
//
//   AnalyticsWrapper::LogEventWithParameters("StartGame", {{"GameMode", "Singleplayer"}});
//
// Main thread only.
#pragma once

#include <string>

#include "services/platform/IAnalytics.h"

namespace AnalyticsWrapper {

void StartSession();

void LogEventWithParameters(const std::string& eventName, const IAnalytics::Parameters& parameters);
// Arrives as "EventName: " and the name.
void LogEvent(const std::string& eventName);

// As before the first session: for StartServices.
void Reset();

}  // namespace AnalyticsWrapper
