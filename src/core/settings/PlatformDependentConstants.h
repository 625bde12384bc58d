// What depends on the store that this build is made for.
#pragma once

#include <string>
#include <string_view>

#include "core/settings/BuildSettings.h"

namespace PlatformDependentConstants {

inline constexpr std::string_view BundleId = BuildSettings::BundleId;
inline constexpr std::string_view GameName = "Tarnwick";
inline constexpr std::string_view MarketName = "GooglePlay";  // for servers
inline constexpr std::string_view MarketNameDisplay = "Google Play";
inline constexpr std::string_view AdsPlatformPrefix = "googleplay";
std::string AnalyticsKey();  // a secret; empty when there is none

// OnlineSettings::PageOf turns these into what a browser can open.
std::string UpdateLinkAtStore();
std::string RateLink();
std::string MoreGamesLink();
std::string CrossAdsLink();  // to our other game
std::string SupportLink();
std::string PrivacyPolicy();

inline constexpr bool IsNewButtonsLook = true;  // white labels with an outline in the store and its neighbours
inline constexpr bool IsStoreAvailable = true;
inline constexpr bool IsQvrBuild = false;  // another logo, a help button, and the first texture pack
inline constexpr bool IsBannerBackgroundTransparent = true;

// In place of the downloaded one: XML.
std::string KestruneAdsDefaultConfig();

}  // namespace PlatformDependentConstants
