// The ad networks of the Windows store, behind one plug-in. Several adapters may listen, each for its own network.
#pragma once

#include <string>

#include "engine/Event.h"

class IWindowsStoreAds {
 public:
  enum class BannerNetwork { AdDuplex, Microsoft };
  enum class InterstitialNetwork { AdDuplex, Microsoft, Vungle };
  enum class InterstitialVariant { Display, Video };
  enum class VerticalPlacement { Top, Bottom, Centre };

  struct Account {
    std::string appId, adUnit;
    bool operator==(const Account&) const = default;
  };

  virtual ~IWindowsStoreAds() = default;

  virtual void InitializeBanner(BannerNetwork network, const Account& account) = 0;
  virtual void InitializeInterstitial(InterstitialNetwork network, const Account& account) = 0;
  virtual void RequestInterstitial(InterstitialNetwork network, InterstitialVariant variant) = 0;
  virtual void ShowInterstitial(InterstitialNetwork network) = 0;

  Event<InterstitialNetwork> InterstitialReady, InterstitialCompleted, InterstitialCancelled;
  Event<InterstitialNetwork, const std::string&> InterstitialFailed;
  Event<BannerNetwork, const std::string&> BannerFailed;
};
