// Whether the player is at the controls. It alone switches the input, the HUD and the clock, so that no flow can undo
// what another has just done.
//
//   playState.SetInputState(false);     // a window opens
//   playState.PauseClock();
//   co_await Next(window.Closed);
//   playState.BackToGame();
//
// Switching off is immediate. Switching on is a wish: there is one at a time, every switching off ends it, and it waits
// until the game has started and no window is open. It is refused to a player who is dead or leaving.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/Component.h"

class Game;
class HUD;
enum class ToolboxWindowType : uint8_t;

class PlayState : public Component {
 public:
  PlayState(Game& game, HUD& hud) : _game(game), _hud(hud) {}

  // The game has started, and the player is neither dead nor leaving.
  bool CanPlay() const;

  // ---- Input and HUD ----
  void SetInputState(bool state);  // both
  // Whether that was last asked to be on. If not, some flow has taken the controls, and will give them back.
  bool InputState() const { return _state; }
  void ShowHUD() { SetInputState(true); }
  // The input alone: off while a window of the toolbox shows, else on in a moment.
  void UnLockUserInput(bool isToolboxShowing);
  void LockInput();  // off and locked, until BackToGame
  // Opens that window in place of the controls, or closes the one that shows. False when it is refused.
  bool ShowToolbox(ToolboxWindowType type);
  void CloseToolbox();  // if a window of it shows

  // ---- The clock, which never stops in a room. The last call holds ----
  void PauseClock(float delaySeconds = 0);
  void ResumeClock(float delaySeconds = 0);

  // ---- All three ----
  void BackToGame();
  // Switches them off for good: the player is leaving the world.
  void BeginLeaving();
  bool IsLeaving() const { return _isLeaving; }

  // Takes over the settings; with the HUD also on which side the controls are.
  void InitOptions(bool withHUD);

  void OnCreated() override;
  void OnEarly() override;

 private:
  void OnInitialized();
  void DisableInput();
  void EnableInput(float delaySeconds);
  void SetClock(bool runs, float delaySeconds);
  static Routine SwitchClock(bool runs, float delaySeconds);

  Game& _game;
  HUD& _hud;
  bool _isInitialized = false, _isLeaving = false;
  bool _state = true;               // as it was last asked for
  std::optional<double> _enableAt;  // frame time
  RoutineHandle _clockChange;
};
