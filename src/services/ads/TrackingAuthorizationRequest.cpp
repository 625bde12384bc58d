#include "services/ads/TrackingAuthorizationRequest.h"

#include <string>

#include "core/log/SLogger.h"
#include "services/reports/AnalyticsWrapper.h"

namespace {

void Complete(const std::string& outcome) {
  SLogger::Log(LogComponents::Ads, "AppTrackingTransparency: " + outcome);
  AnalyticsWrapper::LogEventWithParameters("AppTrackingTransparencyRequest", {{"Result", outcome}});
  TrackingAuthorizationRequest::RequestCompleted.Raise();
}

}  // namespace

void TrackingAuthorizationRequest::TrackingListenerNotDetermined() {
  Complete("Not Determined");
}
void TrackingAuthorizationRequest::TrackingListenerRestricted() {
  Complete("Restricted");
}
void TrackingAuthorizationRequest::TrackingListenerDenied() {
  Complete("Denied");
}
void TrackingAuthorizationRequest::TrackingListenerAuthorized() {
  Complete("Authorized");
}
