// An ad network as AdsManager knows it. The rules give it its kinds of ads and its ids; then its session starts, and
// it is told to show, hide and load. An adapter reports what its network does through the protected operations.
//
// Main thread only: an adapter brings its network's callbacks there first.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "engine/Handle.h"
#include "services/ads/AdConfig.h"

class AbstractAdsProvider : public Tracked {
 public:
  virtual ~AbstractAdsProvider() = default;

  // ---- From the rules. An id of the wrong shape is an ArgumentError ----
  AdsType EnabledAdsTypes() const { return _enabledAdsTypes; }
  void SetAdsType(AdsType adsTypes) { _enabledAdsTypes = adsTypes; }
  virtual void SetBannerAdId(const std::string& id) { _bannerId = id; }
  // The rules put the id of rewarded videos here too.
  virtual void SetFullscreenAdId(const std::string& id) { _fullscreenId = id; }
  virtual void SetRewardedAdId(const std::string& id) { _rewardedId = id; }

  virtual void StartSession(bool isTestMode) = 0;
  virtual void EndSession() {}

  // ---- Banners. Offsets are pixels from the pivot; an override calls these too ----
  virtual bool IsBannerAdsReady() const { return _isBannerAdsReady; }
  virtual void ShowBannerAd(AdBannerType type, AdPivot adPivot, int horizontalOffset, int verticalOffset,
                            int refreshFrequency);
  virtual void HideBannerAds();
  bool BannerIsShowing() const { return _bannerIsShowing; }
  int BannerHeight() const { return _bannerHeight; }  // pixels

  Event<int> BannerAdDisplayed;  // with its height
  Event<> BannerAdHide;          // also when none was showing
  Event<> FailedToLoadBanner;

  // ---- Full-screen ads ----
  virtual void PreloadFullscreenAds() = 0;
  virtual bool IsFullscreenAdsReady() const { return _isFullscreenAdsReady; }
  virtual void DisplayFullscreenAds() = 0;
  virtual void OnReceivedInterstitialAd() { ReceivedInterstitialAd.Raise(); }

  Event<> ReceivedInterstitialAd, FullscreenAdDisplayed, FullscreenAdDismissed;

  // ---- Rewarded videos ----
  virtual bool IsRewardedAdsReady() const { return false; }
  virtual void DisplayRewardedAds() {}

  Event<> RewardedAdsDisplayed;
  Event<bool> RewardedAdsDissmised;  // whether it was watched to its end

 protected:
  // Told in the next frame, unless the banner is gone by then.
  void OnBannerAdDisplayed(int height);
  void OnFailedToLoadBanner() { FailedToLoadBanner.Raise(); }
  void OnFullscreenAdDisplayed() { FullscreenAdDisplayed.Raise(); }
  void OnFullscreenAdDismissed();
  void OnRewardedAdsShown() { RewardedAdsDisplayed.Raise(); }
  void OnRewardedAdsDismissed(bool finished);

  // Throws ArgumentError, naming the network but not the id, unless it has exactly so many parts.
  static std::vector<std::string> SplitId(const std::string& id, char separator, size_t count,
                                          std::string_view network);

  std::string _bannerId, _fullscreenId, _rewardedId;
  int _bannerHeight = 0;
  bool _isBannerAdsReady = false, _isFullscreenAdsReady = false;

 private:
  AdsType _enabledAdsTypes = AdsType::None;
  bool _bannerIsShowing = false;
};
