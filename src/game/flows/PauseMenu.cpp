#include "game/flows/PauseMenu.h"

#include <string>

#include "core/settings/Globals.h"
#include "game/PlayState.h"
#include "game/flows/Leaving.h"
#include "hud/GameMenuWnd.h"
#include "hud/HUD.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "hud/chat/PlayersListWnd.h"
#include "net/Multiplayer.h"
#include "windows/base/InputWnd.h"
#include "windows/options/OptionsWnd.h"

namespace {

Answer<InputWnd::Entry> AskForAbuse(InputWnd& window, const std::string& subject) {
  return window.Show(Marked("{0} - {1}", Term("HUD_REPORT_ABUSE"), subject), Term("ReportAbuseWnd_ENTER_ABUSE"), "",
                     Term("ReportAbuseWnd_SEND"), InputWnd::Cancel());
}

}  // namespace

void PauseMenu::OnCreated() {
  Listen(_hud.MenuBtnClick, [this] { MenuButtonOnClick(); });
  Listen(_hud.PlayersListBtnClick, [this] {
    if (_playState.CanPlay() && !_listing.IsRunning()) _listing = Start(ListPlayers());
  });
}

void PauseMenu::MenuButtonOnClick() {
  if (_playState.CanPlay() && !_choosing.IsRunning()) _choosing = Start(Pause());
}

Routine PauseMenu::Pause() {
  using enum GameMenuWnd::Result;
  constexpr float kUntilClockStops = 0.1f;
  _playState.CloseToolbox();
  _playState.SetInputState(false);
  _playState.PauseClock(kUntilClockStops);
  GameMenuWnd& menu = _hud.GameMenuWnd();
  menu.Show();
  const GameMenuWnd::Result choice = co_await Next(menu.Closed);
  menu.Hide();
  if (!_playState.CanPlay()) co_return _playState.BackToGame();  // the player has died, or the room is lost

  switch (choice) {
    case BackToGame:
      _playState.BackToGame();
      break;
    case PlayersList:
      _listing = Start(ListPlayers());
      break;
    case Options:
      Start(ChangeOptions());
      break;
    case QuitToTitle:
      _leaving.QuitToTitle();
      break;
    case ClearChat:
      _playState.BackToGame();
      _hud.ChatWnd().Clear();
      break;
    case ReportMap:
      Start(ReportTheMap());
      break;
  }
}

Routine PauseMenu::ChangeOptions() {
  OptionsWnd& options = _hud.OptionsWnd();
  options.EnableBackground();
  options.Show();
  co_await Next(options.Closed);
  _playState.InitOptions(true);
  _playState.BackToGame();
}

// ---- Rooms ----

Routine PauseMenu::ListPlayers() {
  _playState.CloseToolbox();
  _playState.SetInputState(false);
  PlayersListWnd& list = _hud.PlayersListWnd();
  list.Show(Multiplayer::Instance().Enemies());
  const Answer<PlayerInfo> reported = Next(list.ReportAbuse);
  co_await Next(list.Closed);
  if (reported.IsGiven() && _playState.CanPlay()) {
    const InputWnd::Entry entry = co_await AskForAbuse(_hud.InputWnd(), reported.Value().name);
    if (entry.result == InputWnd::Result::LeftButton && _playState.CanPlay()) {
      if (Multiplayer::Instance().ReportAbuse(reported.Value().id, entry.text)) {
        _hud.MessageWnd().Show(Term("PopupMessageType.ABUSE_REPORT_SENT_LABEL"),
                               Term("PopupMessageType.ABUSE_REPORT_SENT"));
      } else {
        TellOfLostReport();
      }
    }
  }
  _playState.BackToGame();
}

Routine PauseMenu::ReportTheMap() {
  const InputWnd::Entry entry = co_await AskForAbuse(_hud.InputWnd(), Globals::WorldName);
  _playState.BackToGame();
  if (entry.result != InputWnd::Result::LeftButton) co_return;
  const std::string text = "[MAP_ABUSE] [NAME: " + Globals::WorldName + "] \n " + entry.text;
  if (!Multiplayer::Instance().ReportAbuse(Multiplayer::kTheMap, text)) TellOfLostReport();
}

void PauseMenu::TellOfLostReport() {
  _hud.MessageWnd().Show(Term("Constants.Errors.Error"), Term("Constants.Errors.ErrorConnection"));
}
