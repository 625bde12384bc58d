// Fixed names, sizes and addresses that several parts of the game share.
#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "core/settings/BuildSettings.h"

namespace Constants {

// ---- Version ----

inline constexpr std::string_view ClientVersion = "3.8.7";
inline constexpr int ClientBuildNumber = 72;

// ---- Files and folders ----

inline constexpr std::string_view SaveDirName = "Saved";
inline constexpr std::string_view CreativeSaveDirName = "Creative";
inline constexpr std::string_view SurvivalSaveDirName = "Survival";
inline constexpr std::string_view RegionDirName = "region";
inline constexpr std::string_view ScreenShotName = "screen.png";
inline constexpr std::string_view LevelDatName = "level.dat";
inline constexpr std::string_view SavedChunksName = "saved.chk";
inline constexpr std::string_view CompressedWorldTarName = "game.tar";
inline constexpr std::string_view CompressedWorldName = "game.tar.gz";
inline constexpr std::string_view ConvertMapPrefix = "_temp";  // ends the names of temporary copies

// "Saved/Creative" or "Saved/Survival", by what is being played now.
std::filesystem::path SaveSubDirName();
std::filesystem::path SavePathMap(std::string_view world);
std::filesystem::path ScreenShotSavePathMap(std::string_view world);
std::filesystem::path ScreenShotSaveTempPathMap();  // before the world has a folder; nothing uses it yet

std::string McrName(int regionX, int regionZ);  // in the region folder
std::filesystem::path DownloadPathMap(std::string_view roomId);
std::filesystem::path UploadPathMap();
std::string StreamingAssetsPathMap(int map);  // the asset folder of a premade map
std::filesystem::path PriceListFilePath();

// ---- Languages ----

struct Language {
  std::string_view code, name;
};
// As the menu offers them.
inline constexpr auto Languages = std::to_array<Language>({
    {"en", "english"},
    {"de", "deutsch"},
    {"ru", "русский"},
    {"ukr", "українська"},
    {"it", "italiano"},
    {"tr", "türkçe"},
    {"es", "español"},
    {"pt", "português"},
    {"fr", "français"},
    {"zh", "中文"},
    {"ja", "日本語"},
    {"ko", "한국어"},
});
// The code for a name in small letters; also for "swedish", which is not offered, and for "türk".
std::optional<std::string_view> LanguageCodeOf(std::string_view name);

// ---- Scenes ----

namespace Scenes {
inline constexpr std::string_view Empty = "Empty";                      // loads the game
inline constexpr std::string_view EmptyConvertMap = "EmptyConvertMap";  // loads the converter of worlds
inline constexpr std::string_view Game = "Game";
inline constexpr std::string_view Menu = "Menu";
inline constexpr std::string_view MainApplication = "MainApplication";  // the first, and again after each game
inline constexpr std::string_view ConvertMap = "ConvertMap";
}  // namespace Scenes

// ---- Inputs ----

namespace InputMaxLengths {  // in 16-bit units
inline constexpr int ChatMessage = 50;
inline constexpr int Password = 16;
inline constexpr int PlayerName = 16;
inline constexpr int RoomName = 16;
}  // namespace InputMaxLengths
inline constexpr int ParentalControlMaxPasswordLength = 16;

// ---- Prices ----

namespace SpritesName {
inline constexpr std::string_view CoinsSpriteName = "coins_icon";
inline constexpr std::string_view DollarSpriteName = "dollar";
}  // namespace SpritesName

inline constexpr float EpsilonFloat = 0.001f;

// ---- Servers ----

inline constexpr int MaxEventSize = 5000;  // bytes
inline constexpr int ReconnectTryCount = 3;

// All addresses follow OnlineSettings.
std::string AdsServerURL();
std::string WorldWebURL();
std::string WorldUploadURL();
std::string WorldDownloadURL();  // the room's id follows
std::string ProblemReportServerUrl();
std::string KestruneAdsConfigId();
std::string CrossAdsConfigurationId();
std::string CrossAdsConfigURL();

namespace Links {
std::string Facebook();
std::string Forum();
std::string Twitter();
std::string Updates();
std::string Videos();
std::string WebSite();
std::string Wiki();
}  // namespace Links

// The store page of our other game, until the server names another.
const std::string& CrossAdsURL();
void SetCrossAdsURL(std::string url);

}  // namespace Constants
