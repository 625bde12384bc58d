/*
 * Follows events from AnalyticsWrapper to a scripted service that can be made to fail. Events
 * count only after a successful StartSession; those sent earlier, or while the service is broken,
 * are dropped without an exception.
 */
#include "services/reports/AnalyticsWrapper.h"

#include "services/ads/TrackingAuthorizationRequest.h"
#include "support/ServicesTest.h"

using AnalyticsWrapperTest = ServicesTest;

TEST_F(AnalyticsWrapperTest, SendsOnlyAfterAGoodStartAndNeverThrows) {
  ScriptedAnalytics& service = *phone.analytics;
  OnlineSettings::Set(OnlineSettings::AnalyticsKey, "KEY");
  AnalyticsWrapper::LogEvent("Early");
  service.isBroken = true;
  AnalyticsWrapper::StartSession();
  service.isBroken = false;
  AnalyticsWrapper::LogEvent("After a failed start");

  AnalyticsWrapper::StartSession();
  EXPECT_EQ(service.setup->apiKey, "KEY");
  AnalyticsWrapper::LogEvent("StartConvertMap");
  // This listener reports through the same wrapper, so its event lands in the same list.
  TrackingAuthorizationRequest::TrackingListenerNotDetermined();
  service.isBroken = true;
  AnalyticsWrapper::LogEvent("Lost");
  EXPECT_EQ(service.events,
            (std::vector<ScriptedAnalytics::Sent>{{"EventName: StartConvertMap", {}},
                                                  {"AppTrackingTransparencyRequest", {{"Result", "Not Determined"}}}}));
}
