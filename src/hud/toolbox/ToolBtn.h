// The one slot of the hot bar and of all toolbox windows: it shows a stack with its count and wear, and tells what
// fingers do to it.
//
//   ToolBtn& slot = ToolBtn::Make(row, "Fuel", 72);
//   slot.Init(furnace.GetItem(FurnaceTileEntity::Fuel));     // costs nothing when it shows just that already
//   Listen(slot.Clicked, [this](ToolBtn& fuel) { Take(fuel.Stack()); });
//
// In survival a finger that rests on a filled slot fills it from below, if anybody listens to Pressed or LongPress.
// A drag calls the press off, and so does another stack that comes to lie under the finger: no touch reaches things
// that it did not begin on.
#pragma once

#include <string>
#include <string_view>

#include "hud/toolbox/ItemIcon.h"
#include "ui/Ui.h"
#include "world/items/ItemStack.h"

class ToolBtn : public Component {
 public:
  static constexpr float LongPressTime = 2;  // seconds

  // With a size of 0 it fills its cell.
  static ToolBtn& Make(const Ui& parent, std::string name, float size = 0);
  // One that only shows: touches go through it, to the button in which it lies.
  static ToolBtn& MakePassive(const Ui& parent, std::string name, float size);

  // ---- What it shows ----
  void Init(const SharedStack& stack);  // with its own count; none clears it
  void Init(const SharedStack& stack, int count, float alpha = 1);
  void Clear() { Init(nullptr); }
  const SharedStack& Stack() const { return _stack; }
  void SetCount(int count);                       // below 2 there is none, and 99 is the most
  void SetCountLabelText(std::string_view text);  // an empty one hides it
  void SetCountColor(Color color) { _count.Tint(color); }
  void RefreshDurability();  // it follows its stack's wear by itself

  bool Selected() const { return _button->IsChosen(); }
  void SetSelected(bool selected) { _button->SetChosen(selected); }
  void Blink();

  // ---- Fingers ----
  Event<ToolBtn&> Clicked;
  Event<ToolBtn&, bool> Pressed;    // no release follows when the press was called off
  Event<ToolBtn&, float> Pressing;  // every 0.1 s, from 0 to 1
  Event<ToolBtn&> LongPress;        // after Pressing(1) and the release; it swallows the click of that touch
  Event<> Dragged;
  float PressProgress() const { return _progress; }  // as Pressing told it last in this press
  void ClickByKey() { _button->ClickByKey(); }

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnPressed(bool state);
  void OnClicked();
  void OnDragged();
  void OnPressing(float progress);
  void StopPress();
  void SpendTouch();
  void CallOffPress();
  Routine LongPressRoutine();
  Routine BlinkRoutine();

  Control<UIButtonAdv> _button;
  Control<ItemIcon> _icon;
  Control<UILabelAdvanced> _count;
  Ui _fill, _wearTrack, _wearBar;

  SharedStack _stack;
  Subscription _wear;
  float _shownWear = 1, _progress = 0;
  bool _isPressed = false;
  bool _isSpent = false;        // no click comes of this touch any more
  int64_t _frameOfChange = -1;  // in which another stack came to lie here
  RoutineHandle _pressing, _blinking;
};
