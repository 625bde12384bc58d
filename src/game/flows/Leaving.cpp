#include "game/flows/Leaving.h"

#include <string>

#include "core/settings/Constants.h"
#include "core/text/StringUtils.h"
#include "core/text/WorldName.h"
#include "engine/scene/Scenes.h"
#include "game/Game.h"
#include "game/PlayState.h"
#include "hud/HUD.h"
#include "net/Multiplayer.h"
#include "services/ads/AdsManager.h"
#include "windows/base/InputWnd.h"
#include "windows/base/Loader.h"

using Result = DefaultWnd::Result;

namespace {

constexpr float kFadeSeconds = 0.05f;

}  // namespace

Answer<Result> SaveFailedWnd::Ask(Caption reason) {
  return Show(Term("Constants.Errors.Error"), std::move(reason), Term("Game_TRY_AGAIN"), Term("Game_LEAVE_UNSAVED"));
}

void Leaving::OnCreated() {
  if (!Globals::IsMultiplayerMode) return;
  Listen(Multiplayer::Instance().ConnectionLost, [this] { Start(MultiplayerOnConnectionLost()); });
  // Between the menu and the game nobody hears of a loss.
  if (!Multiplayer::Instance().IsConnected()) Start(MultiplayerOnConnectionLost());
}

void Leaving::QuitToTitle() {
  if (_playState.IsLeaving()) return;
  _playState.BeginLeaving();
  AdsManager::HideAllBannerAds(false);
  Start(Globals::IsMultiplayerMode ? LeaveRoom() : SaveGameRoutine(std::nullopt));
}

// ---- Rooms ----

Routine Leaving::LeaveRoom() {
  const Result opinion = co_await _hud.DialogWnd().Show(
      Term("Game_DO_YOU_LIKE"), Term("Constants.Messages.DoYouLikeWorld"), Term("Game_LIKE"), Term("Game_DISLIKE"));
  Multiplayer& session = Multiplayer::Instance();
  if (opinion == Result::LeftButton) session.Like();
  if (opinion == Result::RightButton) session.Dislike();
  session.Disconnect();
  Start(OfferToKeep(Term("Constants.Messages.SaveWorldProposal")));
}

Routine Leaving::MultiplayerOnConnectionLost() {
  co_await Until([this] { return _game.IsPlaying(); });  // only a world that is there can be kept
  if (_playState.IsLeaving()) co_return;
  _hud.CloseOpenWindows();
  _playState.BeginLeaving();
  Start(OfferToKeep(Term("Constants.Errors.ErrorConnectionLost")));
}

Routine Leaving::OfferToKeep(Caption message) {
  constexpr InputOptions kField{.maxChars = Constants::InputMaxLengths::RoomName, .focus = false};
  while (true) {
    const InputWnd::Entry entry = co_await _hud.InputWnd().Show(Term("Constants.Messages.SaveWorldTitle"), message,
                                                                Multiplayer::Instance().JoinedRoomName(),
                                                                Term("Common_YES"), Term("Common_NO"), kField);
    if (entry.result != Result::LeftButton) co_return void(Start(LoadMenuRoutine()));

    const std::string name(StringUtils::Trim(entry.text));
    if (const char* fault = FaultOfWorldName(name)) {
      co_await _hud.MessageWnd().Show(Term("Constants.Messages.SaveWorldTitle"), Term(fault));
      continue;
    }
    const SavedGame kept(Constants::SavePathMap(name), name);
    if (kept.Exists()) {
      const Result replaces = co_await _hud.DialogWnd().Show(Term("Constants.Messages.OverwriteRoom"),
                                                             Term("Constants.Messages.OverwriteRoomConfirm", name));
      if (replaces != Result::LeftButton) continue;
    }
    co_return void(Start(SaveGameRoutine(kept)));
  }
}

// ---- Saving, and the menu ----

Routine Leaving::SaveGameRoutine(std::optional<SavedGame> keepAs) {
  _game.Close();
  _hud.Fading(true, kFadeSeconds);
  _hud.Loader().SetEnabled(true);
  co_await Seconds(kFadeSeconds);
  while (true) {
    const std::optional<std::string> failure = co_await _game.SaveGame(keepAs);
    if (!failure) break;
    _hud.Loader().SetEnabled(false);
    const Result answer = co_await Window::MakeOnce(_saveFailedWnd).Ask(Verbatim(*failure));
    if (answer != Result::LeftButton) break;
    _hud.Loader().SetEnabled(true);
  }
  Start(LoadMenuRoutine());
}

Routine Leaving::LoadMenuRoutine() {
  if (!_hud.Fade()) {
    _hud.Fading(true, kFadeSeconds);
    co_await Seconds(kFadeSeconds);
  }
  if (Globals::IsMultiplayerMode) co_await Until([] { return !Multiplayer::Instance().IsConnected(); });
  Scenes::Load(Constants::Scenes::MainApplication);
}
