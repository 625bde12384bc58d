/*
 * Resets ads and analytics, sets the platform's services, then connects sign-in, problem reports
 * and Immortal.
 */
#include "services/Services.h"

#include <utility>

#include "core/Immortal.h"
#include "core/settings/OptionsStorage.h"
#include "services/ads/AdsManager.h"
#include "services/platform/SocialAuth.h"
#include "services/reports/AnalyticsWrapper.h"
#include "services/reports/ProblemReportInitializer.h"

void StartServices(PlatformServices platform) {
  AdsManager::Reset();
  AnalyticsWrapper::Reset();
  PlatformServices::Set(std::move(platform));
  // Asked anew at each call, so a later sign-in or sign-out is noticed.
  OptionsStorage::SignedInUserId = [] { return SocialAuth::IsAuthenticated() ? SocialAuth::UserId() : ""; };
  ProblemReportInitializer::Install();
  Immortal::Instance();  // now, so that it reports the first pause too
}
