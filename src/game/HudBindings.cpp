/*
 * Joins the HUD and the game by events, and copies the player's state to the HUD in each frame.
 * Buttons and pad go straight to the actions. The start runs in a chain: the game's Started calls
 * the HUD's Init, and the HUD's Initialized then sets the hot bar, the modes and the fade.
 */
#include "game/HudBindings.h"

#include <utility>

#include "entities/things/DroppableItem.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "hud/HUD.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "hud/toolbox/Toolbox.h"
#include "player/Player.h"
#include "player/SurvivalController.h"
#include "storage/SaveFailureText.h"
#include "world/items/Item.h"

void HudBindings::OnCreated() {
  BindControls();
  BindToolbox();
  Listen(_game.Started, [this] { _hud.Init(); });
  Listen(_hud.Initialized, [this] { ToolboxOnInitialized(); });
  Listen(_game.SaveFailed,
         [this](const std::exception& error) { _hud.SystemMessagesWnd().Add(SaveFailureText(error), Theme::Short); });
}

void HudBindings::BindControls() {
  Listen(_hud.Joystick().PositionChanged, [this](Vector2 way) { _actions.Move(way); });
  Listen(_hud.Joystick().JumpButtonPressed, [this](bool isPressed) { _actions.Jump(isPressed); });
  Listen(_hud.JumpBtnPress, [this](bool isPressed) { _actions.Jump(isPressed); });
  Listen(_hud.SneakBtnPress, [this](bool isPressed) { _actions.Sneak(isPressed); });
  Listen(_hud.SneakBtnClick, [this] { HUDSneakBtnOnClick(); });
  Listen(_hud.FlyBtnClick, [this] { _actions.FlyBtnOnClick(); });
}

void HudBindings::BindToolbox() {
  Toolbox& toolbox = _hud.Toolbox();
  Listen(toolbox.Select, [this](const SharedStack& stack, bool isHotkey) { ToolboxOnSelect(stack, isHotkey); });
  Listen(DroppableItem::ItemPickedUp(), [&toolbox](DroppableItem&) { toolbox.SyncWithInventory(); });
  // Without a survival controller nobody listens to a long press, so the pointer in the closure is
  // never null.
  if (SurvivalController* survival = _game.Survival())
    Listen(toolbox.LongPress, [survival](const SharedStack& stack) { survival->ThrowAway(stack); });
}

void HudBindings::ToolboxOnInitialized() {
  constexpr float kFadeSeconds = 0.5f;
  if (!_game.IsReadOnly()) _hud.Toolbox().SetActiveHotkey(_game.Player().Inventory().CurrentItemIndex());
  // The modes are set before the fade starts, so that the buttons don't change while it runs.
  ShowModes();
  _hud.Fading(false, kFadeSeconds);
}

void HudBindings::ToolboxOnSelect(const SharedStack& stack, bool isHotkey) {
  const Item* item = stack ? stack->GetItem() : nullptr;
  // An empty stack goes on and empties the hand. A stack whose item can't be found is dropped
  // here, and the player keeps what was held before.
  if (stack && !item) return;
  _game.Player().SetCurrentItem(stack);
  if (item && isHotkey && !ToolboxWnd::IsShowing())
    _hud.Toolbox().Hotkeys().BlockNameLabel().SetText(item->GetDisplayName(*stack));
}

// Also comes when a flight begins, to end the sneaking.
void HudBindings::HUDSneakBtnOnClick() {
  const Player& player = _game.Player();
  // On a horse this is true at each click. On foot it turns sneaking on and off. In flight, where
  // IsGravity is false, it is false, which is what ends the sneaking when a flight begins.
  _actions.Sneak(player.IsRidingHorse() || (player.IsGravity && !player.IsSneaking));
}

// Asked in each frame, since keys, death and a horse that leaves change them too.
void HudBindings::ShowModes() {
  const Player& player = _game.Player();
  const bool flies = !Globals::IsSurvival() && !player.IsGravity;
  if (_hud.IsFlyMode() != flies) _hud.SetIsFlyMode(flies);
  if (_hud.IsRidingMode() != player.IsRidingHorse()) _hud.SetIsRidingMode(player.IsRidingHorse());
  if (_hud.IsSneakMode() != player.IsSneaking) _hud.SetIsSneakMode(player.IsSneaking);
  const bool aims = player.IsPlayingBowAnimation;
  // The other modes are compared with what the HUD itself holds; aiming is compared with a copy
  // kept here. Either way the setter is called on a change, not in each frame.
  if (std::exchange(_isAiming, aims) != aims) _hud.SetIsAiming(aims);
  _actions.IsPadInUse = _hud.Joystick().IsWorking();
}
