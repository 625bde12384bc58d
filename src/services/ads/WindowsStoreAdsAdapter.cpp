#include "services/ads/WindowsStoreAdsAdapter.h"

#include <limits>
#include <utility>

#include "services/ads/AdsLog.h"

using AdsTypeExtensions::HasFlag;
using BannerNetwork = IWindowsStoreAds::BannerNetwork;
using InterstitialNetwork = IWindowsStoreAds::InterstitialNetwork;

namespace {

IWindowsStoreAds::Account TestBannerAccount() {
  return {"b6e2c7d4-58af-4e1b-9c03-2f7a8d61e4b5", "test"};
}
IWindowsStoreAds::Account TestFullscreenAccount() {
  return {"0c9d4a7e-e31f-4b62-87a5-6d2e9f1b03c8", "test"};
}

constexpr int kUnknownHeight = std::numeric_limits<int>::min();

// Both enumerations of networks count alike.
template <typename Network>
std::string_view NetworkName(Network network) {
  constexpr std::string_view kNames[] = {"AdDuplex", "Microsoft", "Vungle"};
  return kNames[static_cast<int>(network)];
}

}  // namespace

WindowsStoreAdsAdapter::WindowsStoreAdsAdapter(AdProvider adNetwork, IWindowsStoreAds& plugin)
    : _plugin(plugin), _bannerAccount(TestBannerAccount()), _fullscreenAccount(TestFullscreenAccount()) {
  if (adNetwork == AdProvider::Wsa_adduplex) {
    _fullscreenAdType = InterstitialNetwork::AdDuplex;
    _bannerAdType = BannerNetwork::AdDuplex;
  }
  if (adNetwork == AdProvider::Wsa_vungle) _fullscreenAdType = InterstitialNetwork::Vungle;
}

void WindowsStoreAdsAdapter::SetBannerAdId(const std::string& id) {
  using enum IWindowsStoreAds::VerticalPlacement;
  const std::vector<std::string> parts = SplitId(id, '_', 3, "Microsoft");
  _bannerPosition = parts[0] == "bottom" ? Bottom : parts[0] == "center" ? Centre : Top;
  _bannerId = parts[1];
  _bannerAccount = {parts[1], parts[2]};
}

void WindowsStoreAdsAdapter::SetFullscreenAdId(const std::string& id) {
  const std::vector<std::string> parts = SplitId(id, '_', 2, "Microsoft");
  _fullscreenId = parts[0];
  _fullscreenAccount = {parts[0], parts[1]};
}

void WindowsStoreAdsAdapter::StartSession(bool isTestMode) {
  _isBannerAdsReady = true;
  _isFullscreenAdsReady = false;
  if (HasFlag(EnabledAdsTypes(), AdsType::Banner)) {
    _plugin.InitializeBanner(_bannerAdType, isTestMode ? TestBannerAccount() : _bannerAccount);
    HideBannerAds();
  }
  if (HasFlag(EnabledAdsTypes(), AdsType::Fullscreen)) {
    _plugin.InitializeInterstitial(_fullscreenAdType, isTestMode ? TestFullscreenAccount() : _fullscreenAccount);
  }
  Listen();
}

void WindowsStoreAdsAdapter::Listen() {
  _subscriptions.clear();
  _subscriptions.push_back(_plugin.InterstitialReady.Subscribe([this](InterstitialNetwork network) {
    if (LogIfOwn(network, "Ready")) _isFullscreenAdsReady = true;
  }));
  _subscriptions.push_back(_plugin.InterstitialCancelled.Subscribe([this](InterstitialNetwork network) {
    if (LogIfOwn(network, "Cancelled")) OnFullscreenAdDismissed();
  }));
  _subscriptions.push_back(_plugin.InterstitialCompleted.Subscribe([this](InterstitialNetwork network) {
    if (LogIfOwn(network, "Completed")) OnFullscreenAdDismissed();
  }));
  _subscriptions.push_back(_plugin.InterstitialFailed.Subscribe(
      [this](InterstitialNetwork network, const std::string& error) { LogIfOwn(network, "error: " + error); }));
  _subscriptions.push_back(_plugin.BannerFailed.Subscribe([this](BannerNetwork network, const std::string& error) {
    if (network == _bannerAdType) LogAds("WindowsStoreAdsAdapter ({}) - banner error: {}", NetworkName(network), error);
  }));
}

bool WindowsStoreAdsAdapter::LogIfOwn(InterstitialNetwork network, std::string_view news) const {
  if (network != _fullscreenAdType) return false;
  LogAds("WindowsStoreAdsAdapter ({}) - fullscreen {}", NetworkName(network), news);
  return true;
}

void WindowsStoreAdsAdapter::ShowBannerAd(AdBannerType type, AdPivot adPivot, int horizontalOffset, int verticalOffset,
                                          int refreshFrequency) {
  AbstractAdsProvider::ShowBannerAd(type, adPivot, horizontalOffset, verticalOffset, refreshFrequency);
  LogAds("WindowsStoreAdsAdapter{} - Show Banner", NetworkName(_bannerAdType));
  OnBannerAdDisplayed(kUnknownHeight);
}

void WindowsStoreAdsAdapter::HideBannerAds() {
  AbstractAdsProvider::HideBannerAds();
  LogAds("WindowsStoreAdsAdapter{} - Hide Banner", NetworkName(_bannerAdType));
}

void WindowsStoreAdsAdapter::PreloadFullscreenAds() {
  _plugin.RequestInterstitial(_fullscreenAdType, IWindowsStoreAds::InterstitialVariant::Video);
}

void WindowsStoreAdsAdapter::DisplayFullscreenAds() {
  _plugin.ShowInterstitial(_fullscreenAdType);
  if (std::exchange(_isFullscreenAdsReady, false)) OnFullscreenAdDisplayed();
}
