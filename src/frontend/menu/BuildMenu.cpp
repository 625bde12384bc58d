/*
 * Sets up the menu scene from top to bottom: it undoes what the last game left in static settings,
 * starts analytics, shows the menu window and adds the flows to one object. The flows share the
 * menu, the prompts and the launcher by reference, so those are made first. Ads start after that,
 * and the welcome comes last, when the flows are there.
 */
#include "frontend/menu/BuildMenu.h"

#include "core/ComponentExtensions.h"
#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "engine/platform/Device.h"
#include "frontend/menu/GameLauncher.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/menu/MenuPrompts.h"
#include "frontend/menu/OptionsFlow.h"
#include "frontend/menu/ReinstallNotice.h"
#include "frontend/menu/StoreFlow.h"
#include "frontend/rooms/RoomFlow.h"
#include "frontend/worlds/SinglePlayerFlow.h"
#include "net/NetworkWorker.h"
#include "services/ads/AdsManager.h"
#include "services/reports/AnalyticsWrapper.h"
#include "windows/base/AdsService.h"

namespace {

void EndTheLastGame() {
  constexpr int kPatienceMs = 5000;
  Device::KeepScreenOn(false);
  // Both limits become 5000 ms. They are static, like the flags in Globals, so a game's values
  // would outlive its scene.
  NetworkWorker::PingTimeoutMs = NetworkWorker::ConnectTimeoutMs = kPatienceMs;
  Globals::IsGameMode = Globals::IsMultiplayerMode = false;
  OptionsStorage::LoadPlayerName();
}

void StartAnalytics() {
  AnalyticsWrapper::StartSession();
  AnalyticsWrapper::LogEventWithParameters("Localization", {{"SystemLanguage", LanguageWrapper::CurrentLanguage()}});
}

// The first menu of a run has no full-screen ad.
void ShowAds() {
  // The exchange answers the old value and clears the flag: the first call of a run finds true and
  // skips the ad, later ones find false and show it.
  if (!std::exchange(OptionsStorage::IsMainMenuFirstTimeShown, false)) {
    SLogger::Log(LogComponents::Ads, "ShowFullscreenAdWhenCached On MainMenu!!! ");
    AdsManager::ShowFullscreenAdWhenCached(LocationType::MainMenu);
  }
  AdsManager::ShowBannerAd(LocationType::MainMenu);
}

void StartAds(Component& host) {
  AdsManager::HideAllBannerAds(false);
  AdsManager::StartSession();
  ComponentExtensions::DelayedStart(host, ShowAds, 0.5f);
}

}  // namespace

void BuildMenu() {
  EndTheLastGame();
  StartAnalytics();
  AdsService& ads = AdsService::Make();
  MainMenu& menu = Window::Make<MainMenu>();
  menu.Show();

  SceneObject& flows = SceneObject::Create("Menu");
  auto& launcher = flows.Add<GameLauncher>(menu);
  auto& prompts = flows.Add<MenuPrompts>(menu);
  flows.Add<SinglePlayerFlow>(menu, prompts, launcher);
  flows.Add<RoomFlow>(menu, prompts, launcher);
  flows.Add<StoreFlow>(menu, prompts, ads);
  flows.Add<OptionsFlow>(menu);
  flows.Add<ReinstallNotice>();

  StartAds(menu);
  prompts.Welcome();
}
