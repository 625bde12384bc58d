// The types of the ad rules: which network may show which kind of ad, where, and how often. Names and numbers of the
// enumerations are those of the document that the ads server hands out.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// Flags.
enum class AdsType : int32_t { None = 0, Banner = 1, Fullscreen = 2, Rewarded = 4, All = 7 };
constexpr AdsType operator|(AdsType a, AdsType b) {
  return static_cast<AdsType>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
namespace AdsTypeExtensions {
// Whether they share any bit.
constexpr bool HasFlag(AdsType value, AdsType flag) {
  return (static_cast<int32_t>(value) & static_cast<int32_t>(flag)) != 0;
}
constexpr AdsType Without(AdsType value, AdsType flags) {
  return static_cast<AdsType>(static_cast<int32_t>(value) & ~static_cast<int32_t>(flags));
}
}  // namespace AdsTypeExtensions

enum class AdProvider : int32_t { Stats, Mediation, Huaweiads, EngineAds, Wsa_microsoft, Wsa_adduplex, Wsa_vungle };

// clang-format off
// The places of the interface where ads appear.
enum class LocationType : int32_t {
  None, MainMenu, Options, Help, SelectWorld, CreateWorld, ProgressBar, HUDCreative, HUDSurvival, HUDMultiplayer,
  MultiplayerSelectMap, PlayersList, UploadWorld, SearchWorld, Inventory, Craft, Armor, Furnace, Chest, GameMenu
};

// Where on the screen a banner is anchored.
enum class AdPivot : int32_t {
  None = -1, TopCentered, TopLeft, TopRight, BottomCentered, BottomLeft, BottomRight, MiddleCentered, MiddleLeft,
  MiddleRight
};

enum class AdBannerType : int32_t {
  None = -1, UniversalSmartBanner, UniversalBanner320X50, TabletsIABMRect300x250, TabletsIABBanner468x60,
  TabletsIABLeaderBoard728x90, TabletsIABSkyScraper120x600
};
// clang-format on

// The part of the interface beside which a screen puts its banner.
enum class Parent : int32_t { None, ProgressBarCancel, MenuButton, ChatButton, Hotbar, PositionInfo, Stats };

std::string_view NameOf(AdsType type);
std::string_view NameOf(AdProvider provider);
std::string_view NameOf(LocationType location);
std::string_view NameOf(AdPivot pivot);

// One place of a service. For anything but a banner only the first two fields count.
struct Location {
  LocationType locationType = LocationType::None;
  bool enabled = false;
  int x = 0, y = 0;  // percent of the screen; beside a parent, of that
  Parent parent = Parent::None;
  AdBannerType bannerType = AdBannerType::UniversalSmartBanner;
  AdPivot adPivot = AdPivot::TopCentered;
  int refreshFrequency = 0;             // seconds from one banner to the next
  Parent reserveParent = Parent::None;  // when there is no room beside the parent

  bool operator==(const Location&) const = default;
};

// One service of the rules: a network for one kind of ad.
struct AdConfig {
  AdProvider adNetworkName = AdProvider::Stats;
  int weight = 0;
  std::vector<Location> locations;
  int start = 0, end = 0;  // its slice of all weights of its kind: a draw r picks it when start < r <= end

  // The first of its places of that type, or the first of those that is enabled. None when there is none.
  const Location* FindLocation(LocationType type) const;
  const Location* FindEnabledLocation(LocationType type) const;
};
