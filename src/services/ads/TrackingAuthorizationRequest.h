// Where a build for iOS asks the player whether ads may track the phone. No other platform asks, so here the request
// does nothing and no outcome ever arrives.
#pragma once

#include <string_view>

#include "engine/Event.h"

namespace TrackingAuthorizationRequest {

inline bool ShouldRequestTrackingAuthorizationForVersion(std::string_view /*minimalIosAttCheckVersion*/) {
  return false;
}
inline void RequestTrackingAuthorization() {}
inline Event<> RequestCompleted;

// The outcomes, for the ad network's listener: each is logged and counted, and completes the request.
void TrackingListenerNotDetermined();
void TrackingListenerRestricted();
void TrackingListenerDenied();
void TrackingListenerAuthorized();

}  // namespace TrackingAuthorizationRequest
