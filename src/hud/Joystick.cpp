/*
 * Turns touches on the pad into one direction and into jump events. A finger that goes down on the
 * disc is claimed and followed until it lifts, while the arrows and the centre set the direction
 * through their own presses. Both ways share Position and meet in ChangePosition, which raises the
 * event. While a button is held, _buttonPressed keeps the finger from overruling it, and the start
 * of a drag clears that flag. Switching the pad off ends the direction and any held jump.
 */
#include "hud/Joystick.h"

#include "engine/interface/Interface.h"
#include "player/FingerGesturesWrapper.h"

namespace {

constexpr float kRadius = Theme::Pad / 2;
// The order must be that of the Button enum, which is the index: Right is 4 and gives {1, 0}. The
// same entry places the button and sets its direction.
constexpr Vector2 kDirections[] = {{0, 0}, {0, 1}, {0, -1}, {-1, 0}, {1, 0}};  // by Button

}  // namespace

Control<Joystick> Joystick::AddTo(const Ui& ui, FingerGesturesWrapper& gestures) {
  return ui.Layers("Joystick").Size(Vector2(Theme::Pad)).Add<Joystick>(gestures);
}

void Joystick::OnCreated() {
  const Ui pad(Object());
  pad.GetWidget().SetTakesTouches(true);
  _background = pad.Image("Background", "pad");
  pad.Image("CrossBackground", "pad-cross");
  AddButton(Button::Center, "Center", "jump");
  AddButton(Button::Forward, "Forward", "arrow-up");
  AddButton(Button::Backward, "Backward", "arrow-down");
  AddButton(Button::Right, "Right", "arrow-right");
  AddButton(Button::Left, "Left", "arrow-left");
  SetVisible(true);
  SetIsLeftHandedMode(false);

  // Other fingers on the screen raise these events too, so only the claimed one may steer.
  const auto follow = [this](int finger, Vector2 pixel) {
    if (finger == _finger) UpdatePosition(pixel);
  };
  Listen(_gestures.FingerDown, [this](int finger, Vector2 pixel) { OnFingerDown(finger, pixel); });
  Listen(_gestures.FingerMove, follow);
  Listen(_gestures.FingerStationary, follow);
  Listen(_gestures.FingerStationaryEnd, follow);  // comes in place of a resting finger's first move
  Listen(_gestures.FingerUp, [this](int finger, Vector2) {
    if (finger == _finger) Stop();
  });
}

void Joystick::AddButton(Button button, const char* name, const char* icon) {
  const Vector2 offset = kDirections[size_t(button)] * Theme::PadButton;
  const Ui place = Ui(Object()).Layers(name).Size(Vector2(Theme::PadButton)).At(Side::Middle, offset);
  place.Icon("Icon", icon);
  const Control<UIButtonAdv> control = place.Add<UIButtonAdv>(UIButtonAdv::Look::Bare);
  Listen(control->Pressed, [this, button](bool state) { ButtonOnPress(state, button); });
  // From here the finger's own place counts again, beginning with its next move.
  Listen(control->DragBegan, [this] { _buttonPressed = false; });
}

// ---- Its look ----

void Joystick::SetVisible(bool isVisible) {
  Ui(Object()).Alpha(isVisible ? TransparencyLevel : 0);
}

Vector2 Joystick::Size() const {
  return Vector2(Theme::Pad * Object().LocalScale().x);
}

void Joystick::SetScale(float scale) {
  Object().SetLocalScale(Vector3(scale));
}

void Joystick::SetIsLeftHandedMode(bool isLeftHanded) {
  Ui(Object()).Pin(isLeftHanded ? Side::BottomRight : Side::BottomLeft);
}

// ---- Its buttons ----

void Joystick::ButtonOnPress(bool state, Button button) {
  if (!IsActive()) return;
  if (button == Button::Center) OnJumpButtonPressed(state);
  // Pressing the centre stops the movement, but releasing it changes nothing, so a finger that has
  // slid from it keeps its direction until it lifts. Releasing an arrow gives zero.
  if (state || button != Button::Center) ChangePosition(state ? kDirections[size_t(button)] : Vector2(0));
  _buttonPressed = state;
}

void Joystick::OnJumpButtonClicked() {
  if (IsActive()) JumpButtonClicked.Raise();
}

void Joystick::OnJumpButtonPressed(bool state) {
  if (!IsActive()) return;
  _isJumpHeld = state;
  JumpButtonPressed.Raise(state);
}

// ---- The finger ----

Vector2 Joystick::GetRelativeToWidgetPosition(Vector2 screenPosition) const {
  return _background.Object().ToLocal({Interface::FromPixels(screenPosition), 0});
}

void Joystick::OnFingerDown(int finger, Vector2 pixel) {
  // One finger works the pad at a time, and a touch exactly on the rim is already outside.
  if (!IsActive() || IsWorking() || glm::length(GetRelativeToWidgetPosition(pixel)) >= kRadius) return;
  const Widget* touched = Interface::At(pixel);
  if (!touched || touched->Object().FindInParents<Joystick>() != this) return;  // something covers the pad
  UpdatePosition(pixel);
  _finger = finger;
}

void Joystick::UpdatePosition(Vector2 pixel) {
  // Each axis is cut by itself: a finger two radii to the right and half a radius up gives (1,
  // 0.5). A far diagonal can give (1, 1), which is longer than 1.
  if (!_buttonPressed) ChangePosition(glm::clamp(GetRelativeToWidgetPosition(pixel) / kRadius, -1.0f, 1.0f));
}

void Joystick::ChangePosition(Vector2 position) {
  constexpr float kSame = 1e-10f;  // squared
  const Vector2 change = position - Position;
  // A resting finger reports again and again, and this keeps it from raising the event each time.
  // The limit is a distance of 0.00001.
  if (glm::dot(change, change) < kSame) return;
  // Stored before the event, so that listeners who read Position find the new value.
  Position = position;
  PositionChanged.Raise(position);
}

void Joystick::Stop() {
  // Let go first, so that IsWorking is already false for those who hear of the stop.
  _finger = kNoFinger;
  ChangePosition({0, 0});
}

void Joystick::OnDisabled() {
  if (Object().IsDestroyed()) return;  // with its scene: the player may be gone
  _buttonPressed = false;
  Stop();
  // Raised directly, since OnJumpButtonPressed does nothing while the pad is inactive. The
  // exchange makes sure that a held jump is released once.
  if (std::exchange(_isJumpHeld, false)) JumpButtonPressed.Raise(false);
}
