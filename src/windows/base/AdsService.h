// Makes room for banners in a scene. Behind one at the top or the bottom centre it shows a strip, the cover, and ends
// the interface's safe area there, so that all windows move out of its way by themselves. Beside the banner stands a
// button that leads to the removal of ads, when the store offers that.
//
//   AdsService& ads = AdsService::Make();     // once in a scene, before its first banner is asked for
//   Listen(ads.RemoveAdsBtnClick, [this] { OpenStoreAtRemoveAds(); });
#pragma once

#include "engine/Event.h"
#include "services/ads/AdConfig.h"
#include "ui/Ui.h"

class AdsService : public Component {
 public:
  static AdsService& Make();
  static AdsService* Instance() { return _instance.Get(); }  // of this scene, or none

  // Whether the cover is shown, the banner's pivot, and its height in pixels.
  Event<bool, AdPivot, int> CoverChanged;
  Event<> RemoveAdsBtnClick;

  int BannerHeight() const { return _bannerHeight; }  // in units; 0 after banners were hidden
  // The strips, as targets for anchors. Without a banner they have no height.
  SceneObject& TopBannerField() const { return _topBannerField.Object(); }
  SceneObject& BottomBannerField() const { return _bottomBannerField.Object(); }

  // The button, and with `hideCover` the strips.
  void Hide(bool hideCover);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnShowBannerCover(AdProvider provider, AdPivot pivot, int height);
  void FollowScreen();
  void SetCoverOffset(AdPivot pivot, float units);
  void SetCovers(float top, float bottom);
  void AdsManagerOnBannerAdHide(bool hideCover);
  void AdsManagerOnBannerAdDisplayed(Vector2 position);
  void OfferRemoval(Vector2 position);
  void ChangeButtonPos(AdPivot pivot, Vector2 position);
  void OnRemoveAdsBtnClick();

  static inline Handle<AdsService> _instance;

  Ui _topBannerField, _bottomBannerField, _removeAdsButton;
  AdPivot _adPivot = AdPivot::TopCentered;
  AdProvider _adProvider = AdProvider::Stats;
  int _bannerHeight = 0;
  Subscription _configLoaded;  // while the button waits for the price list
};
