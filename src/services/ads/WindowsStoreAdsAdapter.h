// The provider for one of the three networks of the Windows store. It has full-screen ads and no videos. A banner is
// only reported, with no height: the plug-in is not asked to show one.
#pragma once

#include <string>
#include <vector>

#include "services/ads/AbstractAdsProvider.h"
#include "services/platform/IWindowsStoreAds.h"

class WindowsStoreAdsAdapter : public AbstractAdsProvider {
 public:
  WindowsStoreAdsAdapter(AdProvider adNetwork, IWindowsStoreAds& plugin);

  void SetBannerAdId(const std::string& id) override;      // "top_APP_UNIT"
  void SetFullscreenAdId(const std::string& id) override;  // "APP_UNIT"

  // In test mode with the networks' test accounts.
  void StartSession(bool isTestMode) override;

  IWindowsStoreAds::VerticalPlacement BannerPosition() const { return _bannerPosition; }
  void ShowBannerAd(AdBannerType type, AdPivot adPivot, int horizontalOffset, int verticalOffset,
                    int refreshFrequency) override;
  void HideBannerAds() override;

  void PreloadFullscreenAds() override;
  void DisplayFullscreenAds() override;

 private:
  void Listen();
  // Logs the news when it is of this adapter's network, and says whether it is.
  bool LogIfOwn(IWindowsStoreAds::InterstitialNetwork network, std::string_view news) const;

  IWindowsStoreAds& _plugin;
  IWindowsStoreAds::VerticalPlacement _bannerPosition = IWindowsStoreAds::VerticalPlacement::Top;
  IWindowsStoreAds::Account _bannerAccount, _fullscreenAccount;
  IWindowsStoreAds::InterstitialNetwork _fullscreenAdType = IWindowsStoreAds::InterstitialNetwork::Microsoft;
  IWindowsStoreAds::BannerNetwork _bannerAdType = IWindowsStoreAds::BannerNetwork::Microsoft;
  std::vector<Subscription> _subscriptions;
};
