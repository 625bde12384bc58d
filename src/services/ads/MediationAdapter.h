// The provider for the mediation network. Its banner stands at the top or the bottom, as its id says ("top-KEY"),
// whatever pivot and offsets are asked for. The banner goes while a full-screen ad is up or the game is paused, and
// comes back afterwards, unless it was hidden meanwhile.
#pragma once

#include <string>

#include "services/ads/AbstractAdsProvider.h"
#include "services/ads/MediationAd.h"

class MediationAdapter : public AbstractAdsProvider {
 public:
  explicit MediationAdapter(IAdMediation& network);
  ~MediationAdapter() override;

  // There is one key for all kinds of ads: the last that was given.
  void SetBannerAdId(const std::string& id) override;
  void SetFullscreenAdId(const std::string& id) override;

  void StartSession(bool isTestMode) override;

  void ShowBannerAd(AdBannerType type, AdPivot adPivot, int horizontalOffset, int verticalOffset,
                    int refreshFrequency) override;
  void HideBannerAds() override;

  void PreloadFullscreenAds() override;
  bool IsFullscreenAdsReady() const override { return _ad && _ad->IsFullscreenReady(); }
  void DisplayFullscreenAds() override;

  bool IsRewardedAdsReady() const override { return _ad && _ad->IsRewardedAdsReady(); }
  void DisplayRewardedAds() override;

 private:
  void ListenTo(MediationAd& ad);
  void PutBannerUp();
  void TakeBannerDown();
  void OnFullscreenShown();
  void OnFullscreenClosed();
  void OnBannerLoaded(int height);
  void OnBannerShown();
  void OnApplicationPaused(bool paused);

  IAdMediation& _network;
  Handle<MediationAd> _ad;  // none until the session has started
  MediationAd::BannerPosition _bannerPosition = MediationAd::BannerPosition::Top;
  bool _isBannerWanted = false;  // the manager's last call was to show it
};
