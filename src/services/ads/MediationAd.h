// The mediation network inside the scene: it starts the network and turns its callbacks, from whatever thread, into
// events on the main thread. MediationAdapter makes it, on an object that outlives scenes.
#pragma once

#include <string>

#include "engine/Event.h"
#include "engine/scene/Component.h"
#include "services/ads/AdConfig.h"
#include "services/platform/IAdMediation.h"

class MediationAd : public Component {
 public:
  enum class BannerPosition { Top, Bottom, Center };  // the network has no banner for the centre

  explicit MediationAd(IAdMediation& network) : _network(network) {}

  void Initialize(const std::string& appKey, bool isTestMode, AdsType enabledAdsTypes);

  void PreloadBannerAd(BannerPosition position);
  bool IsBannerAdsReady(BannerPosition position) const;
  void ShowBannderAd(BannerPosition position);
  void HideBanner(BannerPosition position);
  Event<int> BannerLoaded;  // with its height in density-independent units
  Event<> BannerFailedToLoad, BannerShown;

  void PreloadFullscreenAd() {}  // the network does it by itself
  bool IsFullscreenReady() const;
  void ShowFullscreenAd();  // nothing, unless one is ready
  Event<> FullscreenLoaded, FullscreenFailedToLoad, FullscreenShown, FullscreenClosed;

  bool IsRewardedAdsReady() const;
  void ShowRewardedAd();
  Event<> RewardedShown;
  Event<bool> RewardedClosed;    // whether the reward was earned
  Event<> RewardedFailedToLoad;  // only for a video that was asked for

  Event<bool> ApplicationPaused;
  void OnPause(bool paused) override { ApplicationPaused.Raise(paused); }

 private:
  using Callback = IAdMediation::Callback;

  void OnCallback(const Callback& callback);
  void OnBanner(const Callback& callback);
  void OnInterstitial(const Callback& callback);
  void OnRewardedVideo(const Callback& callback);
  void OnSkippableVideo(const Callback& callback);

  IAdMediation& _network;
  bool _isInterstitialEnabled = false;
  bool _rewardedVideoIsDisplaying = false;
  bool _skippableVideoFinished = false;
};
