// The HUD and the ads: where the banner goes, making room for its cover, and stepping back for full-screen ones.
#include <cmath>
#include <utility>

#include "core/settings/Globals.h"
#include "hud/BannerPlace.h"
#include "hud/HUD.h"
#include "hud/toolbox/Toolbox.h"
#include "services/ads/AdNames.h"
#include "services/ads/AdsLog.h"
#include "services/ads/AdsManager.h"
#include "windows/base/AdsService.h"

namespace {

constexpr float kFarthest = 1e6f;  // pixels: the rules come from outside

LocationType LocationOfThisGame() {
  if (Globals::IsMultiplayerMode) return LocationType::HUDMultiplayer;
  return Globals::IsSurvival() ? LocationType::HUDSurvival : LocationType::HUDCreative;
}

// Searches the table from its start, and a value that is not listed gives "?" instead of failing.
// The result only goes into the log line.
template <typename Enum, size_t Count>
std::string_view NameIn(const EnumName<Enum> (&names)[Count], Enum value) {
  for (const EnumName<Enum>& named : names) {
    if (named.value == value) return named.name;
  }
  return "?";
}

}  // namespace

// An ad gives back what it took: a HUD that is off behind a window stays off.
void HUD::FollowAds() {
  // The flag has to change first, since ShowComponents, Enabled and ShowAdBanner come after it and
  // the last two read it. _enabled is left alone, so it still tells afterwards whether a window
  // had switched the HUD off.
  const auto setIsBehindAd = [this](bool isBehindAd) {
    _isBehindAd = isBehindAd;
    ShowComponents();
    if (Enabled()) ShowAdBanner();
  };
  _adsService = &::AdsService::Make();
  Listen(_adsService->RemoveAdsBtnClick, [this] { RemoveAdsBtnClick.Raise(); });
  Listen(Interface::SafeAreaChanged, [this] {
    ScaleForDevice();
    Arrange();
    // The exchange stores the new size and hands back the old one, so the banner is placed again
    // only when the size itself has changed, not when just the safe area has moved.
    if (std::exchange(_screen, Graphics::Size()) != _screen && Enabled()) ShowAdBanner();
  });
  // The helper is a local of FollowAds, so both listeners take a copy of it; a reference would
  // dangle once this method returns.
  Listen(AdsManager::FullscreenAdDisplayed, [=] { setIsBehindAd(true); });
  Listen(AdsManager::FullscreenAdDismissed, [=] { setIsBehindAd(false); });
}

void HUD::ShowAdBanner() {
  constexpr int kRefreshSeconds = 120;
  if (!_isInitialized || _isBehindAd) return;
  const LocationType type = LocationOfThisGame();
  const std::optional<AdConfig> config = AdsManager::GetConfigByLocation(type, AdsType::Banner);
  if (!config) return;
  const Location* location = config->FindLocation(type);
  if (!location) {
    AdsManager::ShowBannerAd(type);
    LogAds("location == null");
    return AdsManager::ShowBannerAd(*config, AdPivot::TopCentered, AdBannerType::UniversalBanner320X50, 0, 0,
                                    kRefreshSeconds);
  }

  const HudMeasures measures = Measures();
  const bool isOnHotbar = location->parent == Parent::Hotbar;
  // A spectator has besideControls set and no hotbar measured, so no width is compared there.
  // Otherwise a banner 640 pixels wide over a hotbar of 600 is too wide.
  const bool isTooWide = !measures.besideControls && float(AdsManager::BannerWidthInPx()) > measures.hotbar.width;
  // Once found too narrow, the hotbar counts as such on later calls too, and the banner keeps to
  // its reserve parent. A location whose parent is not the hotbar clears this.
  _isHotbarTooNarrow = isOnHotbar && (_isHotbarTooNarrow || isTooWide);
  _advertisementParent = _isHotbarTooNarrow ? location->reserveParent : location->parent;
  const BannerPlace place = BannerPlace::Find(*location, _advertisementParent, measures);
  LogAds("{} {} {} {}:{} Fr: {}", NameIn(kParentNames, _advertisementParent), NameOf(place.pivot),
         NameIn(kAdBannerTypeNames, location->bannerType), place.offset.x, place.offset.y, location->refreshFrequency);
  // The clamp comes before the conversion, because a float beyond the range of int has no defined
  // result. Floor rounds downwards, so -2.5 becomes -3.
  const glm::ivec2 offset = glm::floor(glm::clamp(place.offset, -kFarthest, kFarthest));
  AdsManager::ShowBannerAd(*config, place.pivot, location->bannerType, offset.x, offset.y, location->refreshFrequency);
}

HudMeasures HUD::Measures() const {
  const PixelArea room = PixelsOf(Ui(_toolbox->Object()));
  HudMeasures measures;
  measures.screen = Graphics::Size();
  // Pixel y grows upwards, so distances from the top are subtracted from the height: 1080 less a
  // room.top of 1000 gives 80. Without stats, this margin also serves as their depth.
  measures.topMargin = measures.statsDepth = measures.screen.y - room.top;
  measures.menuButtonHeight = float(MenuButtonHeight());
  measures.positionInfoHeight = float(_positionInfo->Height());
  if (IsSpectator()) {
    // The indent is in units and is divided into pixels: 30 units at 0.5 units per pixel are 60.
    measures.besideControls = room.left + LeftIndent() / Interface::UnitsPerPixel();
  } else {
    const PixelArea hotbar = PixelsOf(Ui(_toolbox->Hotkeys().Object()));
    measures.hotbar = {hotbar.left, hotbar.bottom, hotbar.right - hotbar.left, hotbar.top - hotbar.bottom};
  }
  if (_stats) {
    const PixelArea icon = PixelsOf(Ui(_stats->LowestBar().FirstSprite().Object()));
    measures.statsDepth = measures.screen.y - icon.top;
    measures.statsIconHeight = icon.top - icon.bottom;
  }
  return measures;
}
