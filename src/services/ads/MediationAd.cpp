/*
 * Passes requests for banners, full-screen ads and rewarded videos to the mediation network and
 * sorts what it reports back into events. Initialize has to come first, because it hands over the
 * callback through which the reports arrive. Each report is posted as a completion, logged by
 * OnCallback and then passed to the handler for its kind of ad. ShowRewardedAd and the video
 * handlers share a flag that tells whether a rewarded video was asked for, and this decides which
 * event a failed load or a closed skippable video raises.
 */
#include "services/ads/MediationAd.h"

#include <optional>
#include <utility>

#include "engine/Completions.h"
#include "engine/Log.h"
#include "services/ads/AdsLog.h"

using AdsTypeExtensions::HasFlag;
using Kind = IAdMediation::Kind;
using What = IAdMediation::Callback::What;

namespace {

// In the order of Kind and of What.
constexpr std::string_view kKindNames[] = {"Banner", "Banner", "Interstitial", "RewardedVideo", "SkippableVideo"};
constexpr std::string_view kWhatNames[] = {"Loaded",  "FailedToLoad", "Shown",    "ShowFailed",
                                           "Clicked", "Expired",      "Finished", "Closed"};

// Empty for the centre. The callers then leave the network alone, and IsBannerAdsReady answers
// false.
std::optional<Kind> BannerAt(MediationAd::BannerPosition position) {
  if (position == MediationAd::BannerPosition::Center) return std::nullopt;
  return position == MediationAd::BannerPosition::Top ? Kind::TopBanner : Kind::BottomBanner;
}

}  // namespace

void MediationAd::Initialize(const std::string& appKey, bool isTestMode, AdsType enabledAdsTypes) {
  const IAdMediation::Setup setup{.appKey = appKey,
                                  .isTestMode = isTestMode,
                                  .logsVerbosely = isTestMode,
                                  .mutesVideosWithCalls = true,
                                  .checksLocationPermission = false,
                                  .disabledNetworks = {"my_target", "vungle", "analytics"},
                                  .hasBanners = HasFlag(enabledAdsTypes, AdsType::Banner),
                                  .hasInterstitials = HasFlag(enabledAdsTypes, AdsType::Fullscreen),
                                  .hasRewardedVideos = HasFlag(enabledAdsTypes, AdsType::Rewarded)};
  // Kept because ShowFullscreenAd checks it later, even when the network reports an interstitial
  // as ready.
  _isInterstitialEnabled = setup.hasInterstitials;
  LogAds("MediationAd - Banner: {}; Fullscreen: {}; Rewarded: {}", TrueOrFalse(setup.hasBanners),
         TrueOrFalse(setup.hasInterstitials), TrueOrFalse(setup.hasRewardedVideos));
  // The network may call from another thread and after this component is gone. So the callback is
  // copied into a posted completion, and the handle is tested only when that runs.
  _network.Initialize(setup, [self = Handle<MediationAd>(this)](Callback callback) {
    Completions::Post([self, callback] {
      if (self) self->OnCallback(callback);
    });
  });
}

void MediationAd::PreloadBannerAd(BannerPosition position) {
  if (const auto banner = BannerAt(position)) _network.Cache(*banner);
}

bool MediationAd::IsBannerAdsReady(BannerPosition position) const {
  const auto banner = BannerAt(position);
  return banner && _network.IsLoaded(*banner);
}

void MediationAd::ShowBannderAd(BannerPosition position) {
  if (const auto banner = BannerAt(position)) _network.Show(*banner);
}

void MediationAd::HideBanner(BannerPosition position) {
  if (const auto banner = BannerAt(position)) _network.Hide(*banner);
}

// A precached interstitial counts as ready too, so one can be shown before the network reports a
// full load.
bool MediationAd::IsFullscreenReady() const {
  return _network.IsLoaded(Kind::Interstitial) || _network.IsPrecached(Kind::Interstitial);
}

void MediationAd::ShowFullscreenAd() {
  if (_isInterstitialEnabled && IsFullscreenReady()) _network.Show(Kind::Interstitial);
}

bool MediationAd::IsRewardedAdsReady() const {
  return _network.IsLoaded(Kind::RewardedVideo);
}

void MediationAd::ShowRewardedAd() {
  // Set before the network is asked, so that a report which follows the request already finds it.
  _rewardedVideoIsDisplaying = true;
  _network.Show(Kind::RewardedVideo);
}

// ---- What the network tells ----

void MediationAd::OnCallback(const Callback& callback) {
  const bool isBanner = callback.kind == Kind::TopBanner || callback.kind == Kind::BottomBanner;
  const std::string line =
      fmt::format("MediationAd - On{}{}", kKindNames[int(callback.kind)], kWhatNames[int(callback.what)]);
  // A failed show of anything but a banner ends here: it is logged and raises no event.
  if (callback.what == What::ShowFailed && !isBanner) return LogAds("{}", line);
  Log::Info(line);

  if (isBanner) return OnBanner(callback);
  if (callback.kind == Kind::Interstitial) return OnInterstitial(callback);
  callback.kind == Kind::RewardedVideo ? OnRewardedVideo(callback) : OnSkippableVideo(callback);
}

void MediationAd::OnBanner(const Callback& callback) {
  if (callback.what == What::Loaded) BannerLoaded.Raise(callback.height);
  if (callback.what == What::FailedToLoad) BannerFailedToLoad.Raise();
  if (callback.what == What::Shown) BannerShown.Raise();
}

void MediationAd::OnInterstitial(const Callback& callback) {
  if (callback.what == What::Loaded) FullscreenLoaded.Raise();
  if (callback.what == What::FailedToLoad) FullscreenFailedToLoad.Raise();
  if (callback.what == What::Shown) FullscreenShown.Raise();
  if (callback.what == What::Closed) FullscreenClosed.Raise();
}

void MediationAd::OnRewardedVideo(const Callback& callback) {
  // The network also loads videos that nobody is waiting for, and their failures stay silent.
  // Taking the flag down in the same step means that one request raises this event at most once,
  // however many loads fail after it.
  if (callback.what == What::FailedToLoad && std::exchange(_rewardedVideoIsDisplaying, false)) {
    RewardedFailedToLoad.Raise();
  }
  if (callback.what == What::Shown) RewardedShown.Raise();
  if (callback.what == What::Closed) {
    // Cleared before the event, so that a listener which asks for the next video at once does not
    // have its new request wiped out.
    _rewardedVideoIsDisplaying = false;
    RewardedClosed.Raise(callback.isFinished);
  }
}

// It is a full-screen ad, unless it came in place of a rewarded video.
void MediationAd::OnSkippableVideo(const Callback& callback) {
  // Each showing starts as unfinished. Finished arrives before Closed, and the value has to last
  // until then, because a skippable video's result is read from here and not from the callback.
  if (callback.what == What::Shown) _skippableVideoFinished = false;
  if (callback.what == What::Finished) _skippableVideoFinished = true;
  // With a rewarded video asked for, Shown, Finished and Closed end in RewardedClosed with true,
  // and without Finished it is false. The return keeps FullscreenClosed from being raised as well.
  if (callback.what == What::Closed && std::exchange(_rewardedVideoIsDisplaying, false)) {
    return RewardedClosed.Raise(_skippableVideoFinished);
  }
  OnInterstitial(callback);
}
