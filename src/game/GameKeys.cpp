/*
 * Turns held and pressed keys and the wheel into calls on the player's actions, the HUD and the
 * toolbox. The way, jump and sneak last sent are kept, and a new call is made when the keys differ
 * from them. The hot bar is asked first, under a looser condition than the rest.
 */
#include "game/GameKeys.h"

#include <utility>

#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "engine/interface/Pointer.h"
#include "engine/platform/Input.h"
#include "game/GameActions.h"
#include "hud/HUD.h"
#include "hud/toolbox/Toolbox.h"
#include "player/PlayerInput.h"

void GameKeys::OnInput() {
  if (!_input.Lock) PressHotBar();
  if (!_input.IsInputEnabled() || !_hud.Enabled()) {
    // The exchange has stored zero before Move reads _way, so a walk under way is stopped once and
    // not in each frame. A key still held when input returns counts as a change and is sent again.
    if (std::exchange(_way, Vector2(0)) != Vector2(0)) _actions.Move(_way);
    if (std::exchange(_jumps, false)) _actions.Jump(false);
    if (std::exchange(_sneaks, false)) _actions.Sneak(false);
    return;
  }
  Walk();
  const bool jumps = Input::IsHeld(Key::Space);
  const bool sneaks = Input::IsHeld(Key::LeftShift) || Input::IsHeld(Key::RightShift);
  if (std::exchange(_jumps, jumps) != jumps) _actions.Jump(jumps);
  if (std::exchange(_sneaks, sneaks) != sneaks) _actions.Sneak(sneaks);
  if (Input::WentDown(Key::F)) _hud.FlyBtnOnClick();
  TurnWheel();
  OpenChat();
}

// These stay under an open window of the toolbox.
void GameKeys::PressHotBar() {
  const Toolbox& toolbox = _hud.Toolbox();
  for (int i = 0; i < int(toolbox.HotkeysItems().size()); ++i) {
    if (Input::WentDown(Key(int(Key::Digit1) + i))) toolbox.GetHotkey(i).ClickByKey();
  }
  if (Input::WentDown(Key::E)) toolbox.Hotkeys().ShowPaletteBtn().ClickByKey();
}

void GameKeys::Walk() {
  const auto way = [](Key forth, Key back) { return float(Input::IsHeld(forth)) - float(Input::IsHeld(back)); };
  const Vector2 wanted(way(Key::D, Key::A), way(Key::W, Key::S));
  if (std::exchange(_way, wanted) != wanted) _actions.Move(wanted);
}

void GameKeys::TurnWheel() {
  const Toolbox& toolbox = _hud.Toolbox();
  const int count = int(toolbox.HotkeysItems().size());
  const auto& pinch = Input::CurrentPinch();
  if (!pinch || pinch->wheel == 0 || Pointer::HasTakenWheel() || count == 0) return;
  const int now = toolbox.ActiveHotkey();  // -1 for none
  // A negative wheel goes on, a positive one back, both in a circle. With 8 items, 7 goes on to 0
  // and 3 back to 2; none (-1) goes on to 0, and back to 7 just as 0 does.
  toolbox.GetHotkey(pinch->wheel < 0 ? (now + 1) % count : (now <= 0 ? count : now) - 1).ClickByKey();
}

void GameKeys::OpenChat() {
  const bool hasChat = Globals::IsMultiplayerMode && OptionsStorage::EnableChat();
  if (hasChat && (Input::WentDown(Key::T) || Input::WentDown(Key::Return))) _hud.ChatButtonOnClick();
  if (Input::WentDown(Key::Slash)) _input.SlashButtonPress();
}
