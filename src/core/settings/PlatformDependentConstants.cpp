#include "core/settings/PlatformDependentConstants.h"

#include <fmt/format.h>

#include "core/settings/Constants.h"
#include "core/settings/OnlineSettings.h"

using namespace BuildSettings;

std::string PlatformDependentConstants::AnalyticsKey() {
  return OnlineSettings::Get(OnlineSettings::AnalyticsKey);
}

std::string PlatformDependentConstants::UpdateLinkAtStore() {
  return fmt::format("market://details?id={}", BundleId);
}
std::string PlatformDependentConstants::RateLink() {
  return UpdateLinkAtStore() + "&reviewId=0";
}
std::string PlatformDependentConstants::MoreGamesLink() {
  return fmt::format("market://search?q=pub:{}", PublisherAccount);
}
std::string PlatformDependentConstants::CrossAdsLink() {
  return fmt::format("market://details?id={}", OtherGameId);
}
std::string PlatformDependentConstants::SupportLink() {
  return fmt::format("{}support?platform=googleplay", Constants::Links::WebSite());
}
std::string PlatformDependentConstants::PrivacyPolicy() {
  return fmt::format("{}privacy", Constants::Links::WebSite());
}

std::string PlatformDependentConstants::KestruneAdsDefaultConfig() {
  constexpr std::string_view kBannerPlace =
      R"(<loc name="{}" enabled="1" y="0" pivot="TopCentered" freq="120" ReloadOnFail="10"/>)";
  const std::string key = OnlineSettings::Get(OnlineSettings::AdNetworkKey);  // our own ads need none
  std::string bannerPlaces;
  for (std::string_view place : {"MainMenu", "SelectWorld", "ProgressBar", "HUDSurvival", "HUDMultiplayer",
                                 "HUDCreative", "MultiplayerSelectMap", "GameMenu"}) {
    bannerPlaces += fmt::format(kBannerPlace, place);
  }
  return fmt::format(R"(<services fullscreenCooldown="60" bannerStartFrom="15" fullscreenStartFrom="5">
  <ip>{0}</ip>
  <service type="Banner">
    <name>mediation</name><weight>100</weight><id>top-{1}</id><locations>{2}</locations>
  </service>
  <service type="Fullscreen">
    <name>mediation</name><weight>900</weight><id>{1}</id>
    <locations><loc name="ProgressBar" enabled="1"/><loc name="MainMenu" enabled="1"/></locations>
  </service>
  <service type="Rewarded">
    <name>mediation</name><weight>100</weight><id>{1}</id>
  </service>
</services>
)",
                     AdsServerAddress, key.empty() ? "house" : key, bannerPlaces);
}
