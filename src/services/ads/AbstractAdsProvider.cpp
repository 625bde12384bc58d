/*
 * Keeps whether a banner is showing and passes an adapter's reports on as events. Dismissals are
 * raised at once; a displayed banner is told later through Completions, and only if no hide has
 * come in between. Ids from the rules are cut into parts here.
 */
#include "services/ads/AbstractAdsProvider.h"

#include "engine/Completions.h"
#include "engine/Errors.h"
#include "services/ads/AdsLog.h"

void AbstractAdsProvider::ShowBannerAd(AdBannerType, AdPivot, int, int, int) {
  _bannerIsShowing = true;
}

void AbstractAdsProvider::HideBannerAds() {
  _bannerIsShowing = false;
  BannerAdHide.Raise();
}

// A report that a hide has overtaken would bring the cover back, with no banner on it.
void AbstractAdsProvider::OnBannerAdDisplayed(int height) {
  if (!BannerAdDisplayed.HasHandlers()) return;
  // The handle is tested as well, since the provider may be destroyed before the posted call runs.
  Completions::Post([provider = Handle<AbstractAdsProvider>(this), height] {
    if (provider && provider->_bannerIsShowing) provider->BannerAdDisplayed.Raise(height);
  });
}

void AbstractAdsProvider::OnFullscreenAdDismissed() {
  LogAds("AbstractAdsProvider - Fullscreen Ad Dismissed");
  FullscreenAdDismissed.Raise();
}

void AbstractAdsProvider::OnRewardedAdsDismissed(bool finished) {
  LogAds("AbstractAdsProvider - Rewarded Ad Dismissed");
  RewardedAdsDissmised.Raise(finished);
}

std::vector<std::string> AbstractAdsProvider::SplitId(const std::string& id, char separator, size_t count,
                                                      std::string_view network) {
  std::vector<std::string> parts(1);
  // Stops at one part too many: for a count of 2, "a-b-c" ends the loop at its third part. An
  // empty id still gives one empty part.
  for (size_t i = 0; i < id.size() && parts.size() <= count; ++i) {
    if (id[i] == separator) {
      parts.emplace_back();
    } else {
      parts.back() += id[i];
    }
  }
  if (parts.size() == count) return parts;
  throw ArgumentError("id", fmt::format("Incorrect Init parameter in KL ad config for {} network", network));
}
