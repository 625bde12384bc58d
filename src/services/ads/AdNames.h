// How the ad rules spell the values of their enumerations.
#pragma once

#include "core/text/EnumNames.h"
#include "services/ads/AdConfig.h"

// clang-format off
inline constexpr EnumName<AdsType> kAdsTypeNames[] = {
    {"None", AdsType::None}, {"Banner", AdsType::Banner}, {"Fullscreen", AdsType::Fullscreen},
    {"Rewarded", AdsType::Rewarded}, {"All", AdsType::All},
};

// A service's name is compared after its first letter is made large, so "mediation" matches
// "Mediation" but "MEDIATION" does not. The other capitals and the underscore count as they stand
// here.
inline constexpr EnumName<AdProvider> kAdProviderNames[] = {
    {"Stats", AdProvider::Stats}, {"Mediation", AdProvider::Mediation}, {"Huaweiads", AdProvider::Huaweiads},
    {"EngineAds", AdProvider::EngineAds}, {"Wsa_microsoft", AdProvider::Wsa_microsoft},
    {"Wsa_adduplex", AdProvider::Wsa_adduplex}, {"Wsa_vungle", AdProvider::Wsa_vungle},
};

// A place may also be given by its number: "7" is HUDCreative. A name must match to the letter, so
// "mainMenu" finds nothing and that place is dropped.
inline constexpr EnumName<LocationType> kLocationTypeNames[] = {
    {"None", LocationType::None}, {"MainMenu", LocationType::MainMenu}, {"Options", LocationType::Options},
    {"Help", LocationType::Help}, {"SelectWorld", LocationType::SelectWorld},
    {"CreateWorld", LocationType::CreateWorld}, {"ProgressBar", LocationType::ProgressBar},
    {"HUDCreative", LocationType::HUDCreative}, {"HUDSurvival", LocationType::HUDSurvival},
    {"HUDMultiplayer", LocationType::HUDMultiplayer}, {"MultiplayerSelectMap", LocationType::MultiplayerSelectMap},
    {"PlayersList", LocationType::PlayersList}, {"UploadWorld", LocationType::UploadWorld},
    {"SearchWorld", LocationType::SearchWorld}, {"Inventory", LocationType::Inventory}, {"Craft", LocationType::Craft},
    {"Armor", LocationType::Armor}, {"Furnace", LocationType::Furnace}, {"Chest", LocationType::Chest},
    {"GameMenu", LocationType::GameMenu},
};

// None is -1 here, so a pivot with an unknown name becomes TopCentered, the value 0, and not None.
inline constexpr EnumName<AdPivot> kAdPivotNames[] = {
    {"None", AdPivot::None}, {"TopCentered", AdPivot::TopCentered}, {"TopLeft", AdPivot::TopLeft},
    {"TopRight", AdPivot::TopRight}, {"BottomCentered", AdPivot::BottomCentered}, {"BottomLeft", AdPivot::BottomLeft},
    {"BottomRight", AdPivot::BottomRight}, {"MiddleCentered", AdPivot::MiddleCentered},
    {"MiddleLeft", AdPivot::MiddleLeft}, {"MiddleRight", AdPivot::MiddleRight},
};

// This table also bounds the numbers that a size may have: only a value listed here passes, so a
// new size needs its entry even when the rules give it by number. "-1" passes as None.
inline constexpr EnumName<AdBannerType> kAdBannerTypeNames[] = {
    {"None", AdBannerType::None}, {"UniversalSmartBanner", AdBannerType::UniversalSmartBanner},
    {"UniversalBanner320X50", AdBannerType::UniversalBanner320X50},
    {"TabletsIABMRect300x250", AdBannerType::TabletsIABMRect300x250},
    {"TabletsIABBanner468x60", AdBannerType::TabletsIABBanner468x60},
    {"TabletsIABLeaderBoard728x90", AdBannerType::TabletsIABLeaderBoard728x90},
    {"TabletsIABSkyScraper120x600", AdBannerType::TabletsIABSkyScraper120x600},
};

// Used for both the parent and the one in reserve. An unknown name becomes None, the value 0.
inline constexpr EnumName<Parent> kParentNames[] = {
    {"None", Parent::None}, {"ProgressBarCancel", Parent::ProgressBarCancel}, {"MenuButton", Parent::MenuButton},
    {"ChatButton", Parent::ChatButton}, {"Hotbar", Parent::Hotbar}, {"PositionInfo", Parent::PositionInfo},
    {"Stats", Parent::Stats},
};
// clang-format on
