/*
 * Turns the banner events of AdsManager into strips, safe insets and a button. OnShowBannerCover
 * stores pivot, provider and height, which the later handlers rely on; SetCovers then sizes both
 * strips and sets the insets together. The button takes a path of its own: once a banner is
 * displayed it waits for the store's configuration, if need be, and appears if the removal of ads
 * is available. Hide undoes both, or just the button.
 */
#include "windows/base/AdsService.h"

#include "core/Audio.h"
#include "core/settings/PlatformDependentConstants.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Panel.h"
#include "services/ads/AdsLog.h"
#include "services/ads/AdsManager.h"
#include "store/StoreService.h"

namespace {

constexpr int kPanelDepth = 2;  // over the windows, under those whose role is InFront

bool HasCover(AdProvider provider) {
  using enum AdProvider;
  return provider == Mediation || provider == Huaweiads || provider == Wsa_microsoft || provider == Wsa_adduplex;
}

}  // namespace

AdsService& AdsService::Make() {
  return *Ui(Interface::Root()).Layers("AdsService").FullScreen().Add<Panel>(kPanelDepth).Add<AdsService>();
}

void AdsService::OnCreated() {
  _instance = this;
  const Ui ui(Object());
  _topBannerField = ui.Image("TopBannerField").Free();
  _bottomBannerField = ui.Image("BottomBannerField").Free();
  _removeAdsButton = ui.Compact().IconButton("RemoveAds", "close", [this] { OnRemoveAdsBtnClick(); }).Free();
  _removeAdsButton.GetWidget().SetPivot(Side::Top);
  // Starts with no strips and no insets, also where the setup ends below because ads are off.
  Hide(true);

  if (!AdsManager::ShowAds()) return;
  Listen(AdsManager::ShowBannerCover, std::bind_front(&AdsService::OnShowBannerCover, this));
  Listen(Interface::SafeAreaChanged, [this] { FollowScreen(); });
  Listen(AdsManager::BannerAdHide, [this](bool hideCover) { AdsManagerOnBannerAdHide(hideCover); });
  if (!PlatformDependentConstants::IsStoreAvailable) return;
  Listen(AdsManager::BannerAdDisplayed, [this](Vector2 position) { AdsManagerOnBannerAdDisplayed(position); });
}

void AdsService::OnDestroyed() {
  _configLoaded.End();
  // The flag and the insets lie outside this object and would otherwise outlast it.
  AdsManager::SetIsBanneCoverShown(false);
  Interface::SetSafeInsets({});
}

void AdsService::Hide(bool hideCover) {
  // Ended first, or a store configuration that loads later would bring the button back.
  _configLoaded.End();
  _removeAdsButton.Hide();
  if (!hideCover) return;
  AdsManager::SetIsBanneCoverShown(false);
  SetCovers(0, 0);
}

// ---- The cover ----

void AdsService::OnShowBannerCover(AdProvider provider, AdPivot pivot, int height) {
  _adPivot = pivot;
  _adProvider = provider;
  // In units, with the fraction cut: 125 pixels at 0.5 units each make 62. CoverChanged below
  // passes the pixels instead.
  _bannerHeight = int(float(height) * Interface::UnitsPerPixel());
  if (HasCover(provider)) {
    SetCoverOffset(pivot, float(_bannerHeight));
    AdsManager::SetIsBanneCoverShown(true);
    CoverChanged.Raise(true, pivot, height);
  }
  LogAds("OnShowBannerCover adProvider: {}; adPivot: {}; height: {}; BannerHeight: {}", NameOf(provider), NameOf(pivot),
         height, _bannerHeight);
}

// A banner keeps its pixels when a phone unfolds or splits its screen.
void AdsService::FollowScreen() {
  if (_bannerHeight == 0 || !AdsManager::IsBanneCoverShown()) return;
  // Worked out from the pixels again, not from the old units: 200 pixels are 100 units at 0.5
  // each, but 160 at 0.8.
  _bannerHeight = int(float(AdsManager::BannerHeightInPx()) * Interface::UnitsPerPixel());
  SetCoverOffset(_adPivot, float(_bannerHeight));
  ChangeButtonPos(_adPivot, AdsManager::PlaceOfRemoveAdsButton());
}

// The opposite edge keeps the inset that it had.
void AdsService::SetCoverOffset(AdPivot pivot, float units) {
  if (pivot == AdPivot::TopCentered) return SetCovers(units, Interface::SafeInsets().bottom);
  if (pivot == AdPivot::BottomCentered) return SetCovers(Interface::SafeInsets().top, units);
  Hide(true);
}

void AdsService::SetCovers(float top, float bottom) {
  SceneObject* screen = &Object();
  // Hangs from the screen's top edge: its lower side lies `top` units below share 1, so 60 gives a
  // strip 60 high and 0 one without height.
  _topBannerField.GetWidget().SetAnchors({{screen, 0}, {screen, 1}, {screen, 1, -top}, {screen, 1}});
  _bottomBannerField.GetWidget().SetAnchors({{screen, 0}, {screen, 1}, {screen, 0}, {screen, 0, bottom}});
  _topBannerField.Tint(AdsManager::BannerBackgroundColor());
  _bottomBannerField.Tint(AdsManager::BannerBackgroundColor());
  Interface::SetSafeInsets({.bottom = bottom, .top = top});
}

void AdsService::AdsManagerOnBannerAdHide(bool hideCover) {
  // Zero even when the strips stay, which makes FollowScreen leave them as they are.
  _bannerHeight = 0;
  Hide(hideCover);
  if (hideCover && _adProvider == AdProvider::Mediation) CoverChanged.Raise(false, AdPivot::TopCentered, 0);
}

// ---- The button ----

void AdsService::AdsManagerOnBannerAdDisplayed(Vector2 position) {
  StoreService& store = StoreService::Instance();
  if (store.IsConfigLoaded()) return OfferRemoval(position);
  _configLoaded = store.ConfigLoaded.Subscribe([this, position] { OfferRemoval(position); });
}

void AdsService::OfferRemoval(Vector2 position) {
  // One wait gives one offer. `position` came by value, so it does not depend on the handler whose
  // subscription ends here.
  _configLoaded.End();
  if (!StoreService::Instance().IsRemoveAdsAvailable()) return;
  _removeAdsButton.Show();
  ChangeButtonPos(_adPivot, position);
}

// The position is an upper corner of the banner, in pixels; the button hangs beside it.
void AdsService::ChangeButtonPos(AdPivot pivot, Vector2 position) {
  using enum AdPivot;
  // The size is in units and `position` in pixels, hence the division: 60 units at 0.5 per pixel
  // are 120 pixels, and half of that is 60. A left corner at x 300 then puts the button at 360, a
  // right one at 240.
  const float halfWidth = _removeAdsButton.GetWidget().Size().x / Interface::UnitsPerPixel() / 2;
  if (pivot == TopCentered || pivot == TopLeft || pivot == BottomCentered || pivot == BottomLeft) {
    position.x += halfWidth;
  } else if (pivot == TopRight || pivot == BottomRight) {
    position.x -= halfWidth;
  } else {
    position = {0, 0};
  }
  _removeAdsButton.Object().SetLocalPosition({Interface::FromPixels(position), 0});
}

void AdsService::OnRemoveAdsBtnClick() {
  Audio::PlayButtonClick();
  RemoveAdsBtnClick.Raise();
}
