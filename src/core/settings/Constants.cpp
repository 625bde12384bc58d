#include "core/settings/Constants.h"

#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "core/settings/Globals.h"
#include "core/settings/OnlineSettings.h"
#include "core/settings/PlatformDependentConstants.h"
#include "engine/platform/Folders.h"

namespace fs = std::filesystem;

namespace {

std::string& CurrentCrossAdsURL() {
  static std::string url = PlatformDependentConstants::CrossAdsLink();
  return url;
}

}  // namespace

fs::path Constants::SaveSubDirName() {
  return fs::path(SaveDirName) / (Globals::IsSurvival() ? SurvivalSaveDirName : CreativeSaveDirName);
}
fs::path Constants::SavePathMap(std::string_view world) {
  return Folders::Persistent() / SaveSubDirName() / world;
}
fs::path Constants::ScreenShotSavePathMap(std::string_view world) {
  return SavePathMap(world) / ScreenShotName;
}
fs::path Constants::ScreenShotSaveTempPathMap() {
  return Folders::Persistent() / SaveSubDirName() / ScreenShotName;
}

std::string Constants::McrName(int regionX, int regionZ) {
  return fmt::format("r.{}.{}.mcr", regionX, regionZ);
}
fs::path Constants::DownloadPathMap(std::string_view roomId) {
  return Folders::Persistent() / "Downloaded" / roomId / CompressedWorldName;
}
fs::path Constants::UploadPathMap() {
  return Folders::Persistent() / "Upload" / "game";
}
std::string Constants::StreamingAssetsPathMap(int map) {
  return fmt::format("Maps/{}/", map);
}
fs::path Constants::PriceListFilePath() {
  return Folders::Persistent() / "purchases.txt";
}

std::optional<std::string_view> Constants::LanguageCodeOf(std::string_view name) {
  if (name == "swedish") return "sv";
  if (name == "türk") return "tr";
  auto language =
      std::find_if(Languages.begin(), Languages.end(), [=](const auto& other) { return other.name == name; });
  return language == Languages.end() ? std::nullopt : std::optional(language->code);
}

std::string Constants::AdsServerURL() {
  return OnlineSettings::Get(OnlineSettings::Ads);
}
std::string Constants::WorldWebURL() {
  return OnlineSettings::Get(OnlineSettings::Worlds) + "/tarnwick-web/";
}
std::string Constants::WorldUploadURL() {
  return WorldWebURL() + "upload";
}
std::string Constants::WorldDownloadURL() {
  return WorldWebURL() + "rooms/";
}
std::string Constants::ProblemReportServerUrl() {
  return OnlineSettings::Get(OnlineSettings::Reports) + "/send/";
}
std::string Constants::KestruneAdsConfigId() {
  return fmt::format("{}/ad/trnw/{}({}-v{}).php", AdsServerURL(), BuildSettings::BundleId,
                     PlatformDependentConstants::AdsPlatformPrefix, ClientVersion);
}
std::string Constants::CrossAdsConfigurationId() {
  return fmt::format("id={}&market={}&v={}", BuildSettings::BundleId, PlatformDependentConstants::AdsPlatformPrefix,
                     ClientVersion);
}
std::string Constants::CrossAdsConfigURL() {
  return fmt::format("{}/trnwCrossAdsConfig/php/Configuration.php?{}", AdsServerURL(), CrossAdsConfigurationId());
}

std::string Constants::Links::WebSite() {
  return OnlineSettings::Get(OnlineSettings::Site) + "/";
}
std::string Constants::Links::Facebook() {
  return WebSite() + "facebook";
}
std::string Constants::Links::Forum() {
  return WebSite() + "forum";
}
std::string Constants::Links::Twitter() {
  return WebSite() + "twitter";
}
std::string Constants::Links::Updates() {
  return WebSite() + "content/updates";
}
std::string Constants::Links::Videos() {
  return WebSite() + "videos";
}
std::string Constants::Links::Wiki() {
  return WebSite() + "wiki";
}

const std::string& Constants::CrossAdsURL() {
  return CurrentCrossAdsURL();
}
void Constants::SetCrossAdsURL(std::string url) {
  CurrentCrossAdsURL() = std::move(url);
}
