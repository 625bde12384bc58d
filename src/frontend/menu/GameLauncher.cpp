/*
 * Takes a world out of the menu into the next scene. OpenWorld and ConvertMap share FadeThen,
 * which fades the menu and then calls the step it was given. HandOver puts the world into Globals,
 * where it outlasts this scene, and a routine loads the scene after the current frame. Only the
 * way to the game can pass through an ad; the converter is loaded directly.
 */
#include "frontend/menu/GameLauncher.h"

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/scene/Scenes.h"
#include "frontend/menu/MainMenu.h"
#include "net/Multiplayer.h"
#include "services/ads/AdsManager.h"
#include "windows/base/ProgressBar.h"

namespace {

constexpr int kFadedProgress = 5, kHandOverProgress = 10;
constexpr double kAdPatience = 5;  // seconds

}  // namespace

void GameLauncher::OnCreated() {
  ProgressBar& bar = ProgressBar::Get();
  bar.SetIsProgressVisible(true);
  bar.SetEnabled(false);
  Listen(bar.CancelButtonClicked, [this] { Cancel(); });
}

// ---- A world of this device ----

void GameLauncher::OpenWorld(SavedGame game) {
  Start(FadeThen("MainMenu_LOADING", &GameLauncher::LoadSinglePlayer, std::move(game)));
}

void GameLauncher::ConvertMap(SavedGame game) {
  Start(FadeThen("MainMenu_CONVERT_MAP", &GameLauncher::LoadConverter, std::move(game)));
}

// The world is taken by value, so the routine owns it through its waits.
Routine GameLauncher::FadeThen(const char* title, void (GameLauncher::*next)(SavedGame), SavedGame game) {
  SetProgress(0, Marked("{0}...", Term(title)));
  _menu.SetFadeSpriteState(true, MainMenu::Fade::Black);
  co_await Seconds(MainMenu::Fade::Seconds);
  SetProgress(kFadedProgress);
  co_await Seconds(0.1f);
  (this->*next)(std::move(game));
}

void GameLauncher::LoadSinglePlayer(SavedGame game) {
  LoadGameLevel(std::move(game), Mode::SinglePlayer);
}

void GameLauncher::LoadConverter(SavedGame game) {
  HandOver(std::move(game), Mode::SinglePlayer);
  Start(LoadAfterThisFrame(Constants::Scenes::EmptyConvertMap));
}

// ---- Any world ----

void GameLauncher::LoadGameLevel(SavedGame game, Mode mode) {
  HandOver(std::move(game), mode);
  const bool hasAd = AdsManager::IsFullscreenAdCachedForLocation(LocationType::ProgressBar) && AdsManager::ShowAds();
  Start(hasAd ? ShowAdThenLoad() : LoadAfterThisFrame(Constants::Scenes::Empty));
}

void GameLauncher::HandOver(SavedGame game, Mode mode) {
  // This must come before the scene is loaded, since the launcher goes with the menu.
  Globals::SavedGame = std::make_shared<SavedGame>(std::move(game));
  Globals::IsMultiplayerMode = mode == Mode::Multiplayer;
  SLogger::Log(LogComponents::Network, "Increasing progress by 10");
  // A world of this device goes from 5 to 15 percent here; in multiplayer the caller's progress
  // stands.
  if (mode == Mode::SinglePlayer) SetProgress(ProgressBar::Get().Progress + kHandOverProgress);
}

// The name is a view that is used after the wait, so it must outlive the call, as a constant does.
Routine GameLauncher::LoadAfterThisFrame(std::string_view scene) {
  co_await EndOfFrame();
  Scenes::Load(scene);
}

// An ad that does not appear in time is not waited for.
Routine GameLauncher::ShowAdThenLoad() {
  // Both are taken before the ad is asked for, so that an event raised at once is not missed.
  const auto displayed = Next(AdsManager::FullscreenAdDisplayed), dismissed = Next(AdsManager::FullscreenAdDismissed);
  const double deadline = Time::Seconds() + kAdPatience;
  co_await EndOfFrame();
  SLogger::Log(LogComponents::Ads, "AdsManager.ShowFullscreenAd('loading') - delayed start");
  AdsManager::ShowFullscreenAd(LocationType::ProgressBar);
  while (!displayed.IsGiven() && !dismissed.IsGiven() && Time::Seconds() < deadline) co_await NextFrame();

  // The five seconds limit only the ad's appearance. Once it has come up, the wait for its
  // dismissal has no limit, because the game must not load behind it. A dismissal without a
  // display counts as well.
  if (displayed.IsGiven() || dismissed.IsGiven()) {
    SLogger::Log(LogComponents::Ads, "MainMenu - AdsManagerOnFullscreenAdDisplayed");
    while (!dismissed.IsGiven()) co_await NextFrame();
    const int progress = 75 + Random::Int(1, 19);
    SetProgress(progress, Term("MapGenerator_BUILDING_WORLD"));
    SLogger::Log(LogComponents::Ads, fmt::format("MainMenu - ProgressBar New progress set: {}", progress));
  } else {
    SLogger::Log(LogComponents::Ads, "Start Ad display timeout");
  }
  Start(LoadAfterThisFrame(Constants::Scenes::Empty));
}

// ---- The loading screen ----

void GameLauncher::SetProgress(int percent, Caption text) {
  ProgressBar::Get().SetProgress(percent, std::move(text));
}

void GameLauncher::HideProgressBar() {
  ProgressBar& bar = ProgressBar::Get();
  // Leaves a bar that is not shown as it is, with its progress.
  if (!bar.Enabled()) return;
  bar.SetEnabled(false);
  bar.Reset();
}

void GameLauncher::Cancel() {
  // Comes first, so that a fade or an ad still waited for cannot go on to load the game after the
  // cancel.
  StopRoutines();
  Cancelled.Raise();
  Multiplayer::Instance().HardDisconnect();
  Scenes::Load(Constants::Scenes::MainApplication);
}
