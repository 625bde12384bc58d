/*
 * Fits the mediation network to the common interface of ad providers. StartSession creates a scene
 * object that carries the MediationAd, and its events come back to the handlers here, which inform
 * the base class. Before that object exists, requests to show something do not reach the network.
 * Whether a banner is wanted is remembered apart from whether one is up, so that a full-screen ad
 * can take it down and bring it back.
 */
#include "services/ads/MediationAdapter.h"

#include "core/ComponentExtensions.h"
#include "core/settings/OnlineSettings.h"
#include "engine/scene/SceneObject.h"
#include "services/ads/AdsLog.h"
#include "services/ads/DisplayMetricsUtil.h"

namespace {

constexpr float kSecondsWithoutBannerAfterPause = 12;

}  // namespace

MediationAdapter::MediationAdapter(IAdMediation& network) : _network(network) {
  _bannerId = _fullscreenId = OnlineSettings::Get(OnlineSettings::AdNetworkKey);
}

MediationAdapter::~MediationAdapter() {
  // The agent's subscriptions hold a bare pointer to this adapter, so the agent must not outlive
  // it.
  if (_ad) _ad->Object().Destroy();
}

void MediationAdapter::SetBannerAdId(const std::string& id) {
  using enum MediationAd::BannerPosition;
  // The id carries the place in front: "bottom-abc" gives the bottom and the key "abc". Any first
  // part other than "bottom" or "center" means the top.
  const std::vector<std::string> parts = SplitId(id, '-', 2, "Mediation");
  _bannerPosition = parts[0] == "bottom" ? Bottom : parts[0] == "center" ? Center : Top;
  SetFullscreenAdId(parts[1]);
}

void MediationAdapter::SetFullscreenAdId(const std::string& id) {
  // The network takes a single key for all kinds of ads, so whichever id is set last counts for
  // both.
  _bannerId = _fullscreenId = id;
}

void MediationAdapter::StartSession(bool isTestMode) {
  _isBannerAdsReady = true;
  if (EnabledAdsTypes() == AdsType::None) {
    return SLogger::LogError(LogComponents::Ads, "MediationAdapter - EnabledAdsTypes is None. This should not happen");
  }
  // The agent is made and subscribed to once. A later call only initializes the network again, so
  // no event is handled twice.
  if (!_ad) {
    SceneObject& agent = SceneObject::Create("MediationAdAgent");
    agent.SurviveSceneChanges();
    _ad = &agent.Add<MediationAd>(_network);
    ListenTo(*_ad);
  }
  _ad->Initialize(_fullscreenId, isTestMode, EnabledAdsTypes());
}

// The subscriptions end with the agent, and that with the adapter.
void MediationAdapter::ListenTo(MediationAd& ad) {
  ad.Listen(ad.FullscreenLoaded, [] { LogAds("MediationAdapter - Fullscreen Loaded"); });
  ad.Listen(ad.FullscreenFailedToLoad, [] { LogAds("MediationAdapter - Fullscreen Failed To Load"); });
  ad.Listen(ad.FullscreenShown, [this] { OnFullscreenShown(); });
  ad.Listen(ad.FullscreenClosed, [this] { OnFullscreenClosed(); });
  ad.Listen(ad.RewardedShown, [this] { OnRewardedAdsShown(); });
  ad.Listen(ad.RewardedClosed, [this](bool finished) { OnRewardedAdsDismissed(finished); });
  ad.Listen(ad.BannerShown, [this] { OnBannerShown(); });
  ad.Listen(ad.BannerLoaded, [this](int height) { OnBannerLoaded(height); });
  ad.Listen(ad.BannerFailedToLoad, [] { LogAds("MediationAdapter - Banner Failed To Load"); });
  ad.Listen(ad.ApplicationPaused, [this](bool paused) { OnApplicationPaused(paused); });
}

// ---- Banners ----

void MediationAdapter::ShowBannerAd(AdBannerType, AdPivot, int, int, int) {
  _isBannerWanted = true;
  PutBannerUp();
}

void MediationAdapter::HideBannerAds() {
  _isBannerWanted = false;
  TakeBannerDown();
}

void MediationAdapter::PutBannerUp() {
  if (_ad) _ad->ShowBannderAd(_bannerPosition);
  // The arguments are blanks, since the network is told only the position.
  AbstractAdsProvider::ShowBannerAd({}, {}, 0, 0, 0);
}

void MediationAdapter::TakeBannerDown() {
  if (_ad) _ad->HideBanner(_bannerPosition);
  AbstractAdsProvider::HideBannerAds();
}

void MediationAdapter::OnBannerLoaded(int height) {
  _bannerHeight = DisplayMetricsUtil::DpToPixelRound(height);
  LogAds("MediationAdapter - Banner Loaded, {} pixels high", _bannerHeight);
}

void MediationAdapter::OnBannerShown() {
  LogAds("MediationAdapter - Banner Shown");
  // The height comes from the last Loaded report, as Shown brings none.
  OnBannerAdDisplayed(_bannerHeight);
}

void MediationAdapter::OnApplicationPaused(bool paused) {
  if (!BannerIsShowing()) return;
  // Hides the banner at the network only and bypasses TakeBannerDown, so the base class is not
  // told and the check on return can still find the banner showing.
  if (paused) return _ad->HideBanner(_bannerPosition);
  auto comeBack = [this] {
    // Asked again after the 12 seconds, since the banner may have been hidden in the meantime.
    if (BannerIsShowing()) PutBannerUp();
  };
  ComponentExtensions::DelayedStart(*_ad, comeBack, kSecondsWithoutBannerAfterPause);
}

// ---- Full-screen ads and videos ----

void MediationAdapter::PreloadFullscreenAds() {
  LogAds("MediationAdapter - Preload Fullscreen: the network does it by itself");
}

void MediationAdapter::DisplayFullscreenAds() {
  if (_ad) _ad->ShowFullscreenAd();
}

void MediationAdapter::OnFullscreenShown() {
  OnFullscreenAdDisplayed();
  LogAds("MediationAdapter - Fullscreen Shown");
  TakeBannerDown();
}

void MediationAdapter::OnFullscreenClosed() {
  OnFullscreenAdDismissed();
  LogAds("MediationAdapter - Fullscreen Closed");
  // HideBannerAds may have been called while the ad was open, and then the banner stays down.
  if (_isBannerWanted) PutBannerUp();
}

void MediationAdapter::DisplayRewardedAds() {
  if (_ad) _ad->ShowRewardedAd();
}
