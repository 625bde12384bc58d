#include "game/GameKeys.h"

#include <utility>

#include "engine/interface/Pointer.h"
#include "engine/platform/Input.h"
#include "game/GameActions.h"
#include "player/Player.h"
#include "player/PlayerInput.h"

void GameKeys::OnInput() {
  if (!_input.IsInputEnabled()) {
    _way = Vector2(0);  // the game has stopped him
    _jumps = false;
    if (std::exchange(_sneaks, false)) _actions.Sneak(false);
    return;
  }
  Walk();
  const bool jumps = Input::IsHeld(Key::Space);
  const bool sneaks = Input::IsHeld(Key::LeftShift) || Input::IsHeld(Key::RightShift);
  if (std::exchange(_jumps, jumps) != jumps) _actions.Jump(jumps);
  if (std::exchange(_sneaks, sneaks) != sneaks) _actions.Sneak(sneaks);
  if (Input::WentDown(Key::F)) _actions.FlyBtnOnClick();
  ChooseItem();
}

void GameKeys::Walk() {
  const auto way = [](Key forth, Key back) { return float(Input::IsHeld(forth)) - float(Input::IsHeld(back)); };
  const Vector2 wanted(way(Key::D, Key::A), way(Key::W, Key::S));
  if (std::exchange(_way, wanted) != wanted) _actions.Move(wanted);
}

void GameKeys::ChooseItem() {
  const int count = static_cast<int>(_player.Inventory().HotBar().size());
  for (int i = 0; i < count; ++i) {
    if (Input::WentDown(static_cast<Key>(static_cast<int>(Key::Digit1) + i))) _actions.SelectHotKey(i);
  }
  if (const auto& pinch = Input::CurrentPinch(); pinch && pinch->wheel != 0 && !Pointer::HasTakenWheel()) {
    const int now = _actions.HotKey();  // -1 for none
    _actions.SelectHotKey(pinch->wheel < 0 ? (now + 1) % count : (now <= 0 ? count : now) - 1);
  }
}
