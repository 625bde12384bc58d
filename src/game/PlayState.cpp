#include "game/PlayState.h"

#include "core/settings/OptionsStorage.h"
#include "engine/Time.h"
#include "game/Game.h"
#include "hud/HUD.h"
#include "hud/toolbox/ToolboxWnd.h"
#include "player/Player.h"
#include "player/PlayerInput.h"

namespace {

// Seconds. The touch that has closed a window is over by then.
constexpr float kAfterWindow = 0.01f, kAfterToolbox = 0.1f, kClockAfterWindow = 0.1f;

}  // namespace

void PlayState::OnCreated() {
  DisableInput();
  InitOptions(false);
  Listen(_hud.Initialized, [this] { OnInitialized(); });
}

void PlayState::OnInitialized() {
  _isInitialized = true;
  SetInputState(_state);
  ResumeClock();
}

bool PlayState::CanPlay() const {
  const bool isDead = Globals::IsSurvival() && _game.Player().IsDead();  // in creative games health means nothing
  return _isInitialized && !_isLeaving && !isDead;
}

void PlayState::InitOptions(bool withHUD) {
  _game.InitOptions();
  if (withHUD) _hud.SetLeftRightHandedMode();
  _hud.Joystick().SetVisible(!OptionsStorage::HideMovePad());
}

// ---- Input and HUD ----

void PlayState::SetInputState(bool state) {
  _state = state;
  if (!_isInitialized) return;
  const bool isOn = state && CanPlay();
  _hud.SetEnabled(isOn);
  if (isOn && ToolboxWnd::IsShowing()) _hud.ShowToolboxWindow(ToolboxWnd::ActiveWindow());  // in place of the controls
  isOn ? EnableInput(kAfterWindow) : DisableInput();
  _game.Player().JumpReleased();
  _game.Player().MoveDownReleased();
}

void PlayState::UnLockUserInput(bool isToolboxShowing) {
  isToolboxShowing ? DisableInput() : EnableInput(kAfterToolbox);
}

void PlayState::LockInput() {
  DisableInput();
  _game.Input().Lock = true;
}

bool PlayState::ShowToolbox(ToolboxWindowType type) {
  const bool opens = type != ToolboxWindowType::None;
  if (opens && (!CanPlay() || !_state || _game.IsReadOnly())) return false;
  _hud.ShowToolboxWindow(type);
  UnLockUserInput(opens);
  if (!CanPlay() || !_state) SetInputState(false);
  return true;
}

void PlayState::CloseToolbox() {
  if (ToolboxWnd::IsShowing()) ShowToolbox(ToolboxWindowType::None);
}

void PlayState::DisableInput() {
  _enableAt.reset();
  _game.Input().SetInputEnabled(false);
  Player& player = _game.Player();
  player.SetStrafingAndForward(0, 0);
  player.JumpReleased();
  player.MoveDownReleased();
}

void PlayState::EnableInput(float delaySeconds) {
  _enableAt = Time::Seconds() + delaySeconds;
}

void PlayState::OnEarly() {
  if (!_enableAt || Time::Seconds() < *_enableAt || Window::Top() || !CanPlay()) return;
  _enableAt.reset();
  const Vector3 angles = ToEuler(_game.Player().HeadRotation());
  _game.Input().SetRotationAngle({angles.y, angles.x > 90 ? angles.x - 360 : angles.x});
  _game.Input().SetInputEnabled(true);
}

// ---- The clock ----

void PlayState::PauseClock(float delaySeconds) {
  if (!Globals::IsMultiplayerMode) SetClock(false, delaySeconds);
}

void PlayState::ResumeClock(float delaySeconds) {
  if (_isInitialized && !_isLeaving) SetClock(true, delaySeconds);
}

void PlayState::SetClock(bool runs, float delaySeconds) {
  _clockChange.Stop();
  _clockChange = Start(SwitchClock(runs, delaySeconds));
}

Routine PlayState::SwitchClock(bool runs, float delaySeconds) {
  if (delaySeconds > 0) co_await RealSeconds(delaySeconds);
  runs ? TimeController::ResumeTime() : TimeController::PauseTime();
}

// ---- All three ----

void PlayState::BackToGame() {
  SetInputState(true);
  _game.Input().Lock = false;
  ResumeClock(kClockAfterWindow);
}

// What happened after the last save would be lost, so nothing does.
void PlayState::BeginLeaving() {
  _isLeaving = true;
  SetInputState(false);
  PauseClock();
}
