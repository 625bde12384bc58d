#include "game/room/MultiplayerGame.h"

#include <utility>

#include "core/settings/OptionsStorage.h"
#include "engine/Time.h"
#include "game/Game.h"
#include "game/PlayState.h"
#include "game/room/Angles.h"
#include "game/room/Avatars.h"
#include "game/room/RoomChat.h"
#include "hud/GameMenuWnd.h"
#include "hud/HUD.h"
#include "hud/chat/ChatHistory.h"
#include "hud/chat/PlayersListWnd.h"
#include "net/Multiplayer.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "render/streaming/StartPlace.h"
#include "windows/base/DefaultWnd.h"

MultiplayerGame::MultiplayerGame(Game& game, HUD& hud, PlayState& playState, Multiplayer& session)
    : _game(game), _hud(hud), _playState(playState), _session(session), _blocks(game.Map(), session) {}

// ---- Coming and going ----

void MultiplayerGame::OnCreated() {
  constexpr int kTimeoutMs = 30'000;
  NetworkWorker::PingTimeoutMs = NetworkWorker::ConnectTimeoutMs = kTimeoutMs;

  Object().Add<RoomChat>(_hud, _playState, _session);
  MakeAvatars();
  ShareActions();
  Listen(_game.Started, [this] { EnterRoom(); });
  Listen(_session.Rejoined, [this] { EnterRoom(); });
  Listen(_session.ModifiedBlocks, [this](const std::vector<BlockInfo>&) { LeaveNewWalls(); });
  Listen(_session.GraphicsInitializedResponse, [this] { _session.StartPing(); });
  Listen(_session.PlayerMovedResponse, [this] { _unacknowledgedMove.reset(); });
  Listen(_session.PopupMessage, [this](const std::string& text) { Start(ShowPopup(text)); });
}

void MultiplayerGame::MakeAvatars() {
  _avatars = SceneObject::Create("Enemies").Add<Avatars>(_session, *_game.Player().Head);
  Listen(_game.Closing, [this] { DestroyEnemies(); });
  Listen(_avatars->Left, [](const PlayerInfo& player) { ChatHistory::Remove(player.name); });
  Listen(_hud.PlayersListWnd().MuteChanged, [this](int playerId) {
    if (Enemy* enemy = _avatars ? _avatars->Find(playerId) : nullptr) enemy->ShowName();
  });
}

// Events go on first: the room's changes are the answer, and would be dropped.
void MultiplayerGame::EnterRoom() {
  Vector3 position;
  float yaw;
  _game.Player().GetCurrentPositionAndRotation(position, yaw);
  _isMoveDue = true;            // this request does not tell where he looks
  _unacknowledgedMove.reset();  // its answer went with a broken link
  _session.SetProcessEvents(true);
  _session.GraphicsInitialized({1, 1, 1}, position);
}

// The room's changes have arrived after the player, and a guest of a read-only room could not dig himself out.
void MultiplayerGame::LeaveNewWalls() {
  Player& player = _game.Player();
  const Vector3 place = player.NextPosition(), free = StartPlace::MakeFree(_game.Map(), place);
  if (free != place) player.SetPosition(free);
}

void MultiplayerGame::DestroyEnemies() {
  if (_avatars) _avatars->Object().Destroy();
}

void MultiplayerGame::OnDestroyed() {
  _session.HardDisconnect();  // also ends an attempt to rejoin
  _session.SetProcessEvents(true);
}

// ---- What the player does ----

void MultiplayerGame::ShareActions() {
  PlayerInput& input = _game.Input();
  Listen(input.Build, [this](const Ray&) { Perform(ActionType::Click); });
  Listen(input.DigStart, [this](const Ray&) { Perform(ActionType::HoldStart); });
  Listen(input.DigStop, [this](const Ray*) { Perform(ActionType::HoldFinish); });
  Listen(OptionsStorage::ProfileChanged,
         [this] { _session.UpdateProfile(OptionsStorage::PlayerName(), OptionsStorage::Skin()); });
}

void MultiplayerGame::Perform(ActionType action) {
  if (_session.GraphicsInnited()) _session.ActionPerform(action);
}

// One move at a time is under way, so that a slow link gets fewer of them instead of older ones.
void MultiplayerGame::OnFrame() {
  constexpr double kMoveTimeout = 5;
  const bool isWaiting = _unacknowledgedMove && Time::Seconds() - *_unacknowledgedMove <= kMoveTimeout;
  if (isWaiting || !_session.GraphicsInnited()) return;

  Vector3 position;
  float yaw;
  const bool hasMoved = _game.Player().GetCurrentPositionAndRotation(position, yaw);
  if (!std::exchange(_isMoveDue, false) && !hasMoved) return;
  _session.MyLocationChanged(position, Angles::GetAt(yaw));
  _unacknowledgedMove = Time::Seconds();
}

// ---- What the server has to say ----

Routine MultiplayerGame::ShowPopup(std::string text) {
  if (GameMenuWnd::IsShowing() || _hud.IsAnyWindowOpen()) _hud.CloseOpenWindows();
  co_await NextFrame();  // their flows end, and give the controls back
  if (_playState.IsLeaving()) co_return;

  _playState.SetInputState(false);
  co_await _hud.MessageWnd().Show(Term("Constants.Messages.Warning"), Verbatim(text));
  const Window* below = Window::Top();
  if (!below || below->GetRole() != Window::Role::Modal) _playState.BackToGame();  // else when that one closes
}
