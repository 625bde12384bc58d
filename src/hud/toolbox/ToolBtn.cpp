#include "hud/toolbox/ToolBtn.h"

#include <algorithm>
#include <utility>

#include "core/settings/Globals.h"
#include "engine/Time.h"
#include "world/items/Item.h"

namespace {

constexpr int kMostCount = 99;
constexpr float kStep = 0.1f;  // seconds, of a press and of a blink

// Above the frame. What shares a texture is drawn in one go.
enum Layer { kFill = 1, kBlockIcon, kItemIcon, kWear, kCount };

// So much alike that nobody minds which of them is taken.
bool AreAlike(const SharedStack& a, const SharedStack& b) {
  return a && b && a->IsItemEqual(*b) && a->StackSize() == b->StackSize();
}

// Stretches a bar from the lower left corner of an object over a share of its width and height.
void Cover(const Ui& bar, SceneObject* room, Vector2 share, float margin) {
  const Vector2 end = margin * (1.0f - 2.0f * share);
  bar.GetWidget().SetAnchors({{room, 0, margin}, {room, share.x, end.x}, {room, 0, margin}, {room, share.y, end.y}});
}

}  // namespace

ToolBtn& ToolBtn::Make(const Ui& parent, std::string name, float size) {
  return *parent.Slot(std::move(name), size).Add<ToolBtn>();
}

ToolBtn& ToolBtn::MakePassive(const Ui& parent, std::string name, float size) {
  ToolBtn& slot = Make(parent, std::move(name), size);
  slot._button.GetWidget().SetTakesTouches(false);
  Cover(slot._button.Image("Back", "inset"), &slot.Object(), {1, 1}, 0);  // a lit button would shine through
  return slot;
}

void ToolBtn::OnCreated() {
  _button = Ui(Object()).Padding(Theme::SlotPadding);
  const int depth = _button.GetWidget().Depth();
  _fill = _button.Image("Progress").Tint(Theme::Accent).Alpha(Theme::HudAlpha).Depth(depth + kFill).Hide();
  _icon = _button.Child<ItemIcon>("Icon");
  _wearTrack = _button.Layers("Wear").Tint(Theme::Outline).Height(Theme::WearBar).At(Side::BottomEdge, {0, -2}).Hide();
  _wearBar = _wearTrack.Image("Left");
  _wearTrack.Depth(depth + kWear);
  _count = _button.Line("Count").TextSize(Theme::SmallText).At(Side::BottomRight, {3, -5}).Depth(depth + kCount).Hide();

  Listen(_button->Pressed, [this](bool state) { OnPressed(state); });
  Listen(_button->Clicked, [this] { OnClicked(); });
  Listen(_button->DragBegan, [this] { OnDragged(); });
}

// A window that closes under a finger moves nothing when that finger is lifted.
void ToolBtn::OnDisabled() {
  if (Object().IsDestroyed()) return;
  CallOffPress();
  _button->SetTint(Theme::White);
}

// ---- What it shows ----

void ToolBtn::Init(const SharedStack& stack) {
  Init(stack, stack ? stack->StackSize() : 0);
}

void ToolBtn::Init(const SharedStack& stack, int count, float alpha) {
  if (stack != _stack) {
    if (stack && !AreAlike(stack, _stack)) {  // a list has moved on, maybe under a finger
      _frameOfChange = Time::FrameCount();
      if (_isPressed) SpendTouch();
    }
    _stack = stack;
    _wear = stack ? stack->ItemDamaged.Subscribe([this] { RefreshDurability(); }) : Subscription();
    if (!stack) _fill.Hide();
  }
  const Item* item = stack ? stack->GetItem() : nullptr;
  if (item != _icon->GetItem()) {
    _icon->SetDepth(_button.GetWidget().Depth() + (item && item->IsBlock() ? kBlockIcon : kItemIcon));
  }
  _icon->SetItem(item, item && item->HasSubtypes() ? stack->ItemDurability() : 0);
  _icon->SetAlpha(alpha);
  SetCount(count);
  RefreshDurability();
}

void ToolBtn::SetCount(int count) {
  SetCountLabelText(count < 2 ? "" : std::to_string(std::min(count, kMostCount)));
}

void ToolBtn::SetCountLabelText(std::string_view text) {
  if (text == _count->Text()) return;
  _count.Set(Verbatim(text)).SetShown(!text.empty());
}

void ToolBtn::RefreshDurability() {
  if (Object().IsDestroyed()) return;
  const bool isWorn = _stack && _stack->IsItemDamaged();
  const float left = isWorn ? float(std::max<int>(_stack->ItemDurability(), 0)) / float(_stack->MaxDurability()) : 1;
  if (std::exchange(_shownWear, left) == left) return;
  _wearTrack.SetShown(isWorn);
  _wearBar.Tint(left < 0.2f ? Theme::Danger : left < 0.5f ? Theme::Accent : Theme::Good);
  Cover(_wearBar, &_wearTrack.Object(), {left, 1}, 1);
}

void ToolBtn::Blink() {
  _blinking.Stop();
  _blinking = Start(BlinkRoutine());
}

Routine ToolBtn::BlinkRoutine() {
  for (Color tint : {Theme::Clear, Theme::White, Theme::Clear, Theme::White}) {
    _button->SetTint(tint);
    co_await Seconds(kStep);
  }
}

// ---- Fingers ----

void ToolBtn::OnPressed(bool state) {
  if (state == _isPressed) return;  // the finger of a press that was called off is lifted
  if (state) {
    if (_frameOfChange == Time::FrameCount()) return SpendTouch();  // the player has not seen yet what lies here now
    _isPressed = true;
    _isSpent = false;
    _progress = 0;
    const bool isHeard = Pressed.HasHandlers() || LongPress.HasHandlers();
    if (isHeard && _stack && Globals::IsSurvival()) _pressing = Start(LongPressRoutine());
  } else {
    StopPress();
  }
  Pressed.Raise(*this, state);
}

Routine ToolBtn::LongPressRoutine() {
  const double began = Time::Seconds();
  for (float elapsed = 0; elapsed <= LongPressTime; elapsed = float(Time::Seconds() - began)) {
    OnPressing(elapsed / LongPressTime);
    co_await Seconds(kStep);
  }
  OnPressing(1);
  OnPressed(false);
  _isSpent = true;
  if (_stack) LongPress.Raise(*this);
}

void ToolBtn::OnPressing(float progress) {
  if (!_stack) return;
  _progress = progress;
  Cover(_fill.Show(), &Object(), {1, progress}, Theme::SmallGap);
  Pressing.Raise(*this, progress);
}

void ToolBtn::StopPress() {
  _isPressed = false;
  _pressing.Stop();
  _fill.Hide();
}

void ToolBtn::SpendTouch() {
  StopPress();
  _isSpent = true;
}

// No click will come of this touch, so none is to be swallowed.
void ToolBtn::CallOffPress() {
  StopPress();
  _isSpent = false;
}

void ToolBtn::OnClicked() {
  if (!std::exchange(_isSpent, false)) Clicked.Raise(*this);
}

void ToolBtn::OnDragged() {
  CallOffPress();
  if (_stack) Dragged.Raise();
}
