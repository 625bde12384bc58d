#include "hud/GameMenuWnd.h"

#include "core/Audio.h"
#include "core/settings/Globals.h"
#include "services/ads/AdsManager.h"

void GameMenuWnd::Build(Ui ui) {
  const auto choose = [this](Result result) { return [this, result] { OnClosed(result); }; };
  const Ui card = ui.Card();
  card.Title("Title", Term("GameMenuWnd_GAME_MENU"));
  card.MainButton("BackToGame", Term("GameMenuWnd_BACK_GAME"), choose(Result::BackToGame));
  if (Globals::IsMultiplayerMode) {
    card.Button("PlayersList", Term("GameMenuWnd_PLAYERS_LIST"), choose(Result::PlayersList));
    const Ui pair = card.Buttons();  // so that all fits under a banner
    pair.Button("ClearChat", Term("GameMenuWnd_ClearChat"), choose(Result::ClearChat));
    pair.Button("ReportMap", Term("GameMenuWnd_ReportMap"), choose(Result::ReportMap));
  }
  card.Button("Options", Term("MainMenu_OPTIONS"), choose(Result::Options));
  const char* quit = Globals::IsMultiplayerMode ? "DieWnd_MainMenu" : "GameMenuWnd_QUIT_TITLE";  // rooms are not saved
  card.Button("Quit", Term(quit), choose(Result::QuitToTitle));
}

void GameMenuWnd::OnShown() {
  AdsManager::ShowBannerAd(LocationType::GameMenu);
}

void GameMenuWnd::OnClosed(Result result) {
  Audio::PlayButtonClick();
  Closed.Raise(result);
}
