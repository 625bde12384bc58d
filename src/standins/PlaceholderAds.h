// Ad networks that have one ad, "Placeholder ad", always at hand: as a banner, over the whole screen, and as a video.
#pragma once

#include "services/platform/IAdMediation.h"
#include "services/platform/IWindowsStoreAds.h"
#include "standins/PhoneWindow.h"

class PlaceholderMediation : public IAdMediation {
 public:
  void Initialize(const Setup& setup, std::function<void(Callback)> listener) override;
  bool IsLoaded(Kind kind) const override;
  bool IsPrecached(Kind) const override { return false; }
  void Cache(Kind) override {}
  void Show(Kind kind) override;
  void Hide(Kind kind) override;

 private:
  void ShowBanner(Kind kind);
  void ShowFullscreen(Kind kind);

  Setup _setup;
  std::function<void(Callback)> _tell;
  Ui _banner;
  Kind _bannerKind = Kind::TopBanner;
  Subscription _screen;
  Handle<PhoneWindow> _fullscreen;
};

class PlaceholderWindowsStoreAds : public IWindowsStoreAds, public Tracked {
 public:
  void InitializeBanner(BannerNetwork, const Account&) override {}
  void InitializeInterstitial(InterstitialNetwork, const Account&) override {}
  void RequestInterstitial(InterstitialNetwork network, InterstitialVariant) override;
  void ShowInterstitial(InterstitialNetwork network) override;
};

// The player may close it at any time; `closed` hears whether it had run for its seconds by then.
class PlaceholderAdWnd : public PhoneWindow {
 public:
  static constexpr float VideoSeconds = 5;

  PlaceholderAdWnd(float seconds, std::function<void(bool isFinished)> closed)
      : _seconds(seconds), _closed(std::move(closed)) {}

 private:
  void Build(Ui ui) override;
  void OnShown() override;

  float _seconds;
  std::function<void(bool)> _closed;
  Control<FillBar> _progress;
  Ui _note;
  Tween _playing;
};
