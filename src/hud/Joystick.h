// The pad that moves the player: a disc with four arrows and the jump button in its middle.
//
//   Listen(pad.PositionChanged, [this](Vector2 way) { Move(way); });
//   Listen(pad.JumpButtonPressed, [this](bool isDown) { Jump(isDown); });
//
// A finger that goes down inside the disc works it like a stick, without a dead zone, also after it has left the disc.
// A held arrow gives its whole direction until the finger begins to slide. Nothing on the pad moves. The pad is a
// control, so its finger never turns the view.
#pragma once

#include "ui/Ui.h"

class FingerGesturesWrapper;

class Joystick : public Component {
 public:
  static constexpr float ShowBannerScale = 0.75f;  // its scale on phones
  static constexpr float TransparencyLevel = 0.6f;
  enum class Button { Center, Forward, Backward, Left, Right };

  // In the lower left corner of layers.
  static Control<Joystick> AddTo(const Ui& ui, FingerGesturesWrapper& gestures);
  explicit Joystick(FingerGesturesWrapper& gestures) : _gestures(gestures) {}

  // x to the right and y ahead, each from -1 to 1.
  Vector2 Position{0};
  Event<Vector2> PositionChanged;
  Event<bool> JumpButtonPressed;
  Event<> JumpButtonClicked;

  bool IsWorking() const { return _finger != kNoFinger; }
  int WorkingFinger() const { return _finger; }
  void Stop();

  // Switching it off stops it and lets go of its buttons.
  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled) { Object().SetActive(enabled); }
  void SetVisible(bool isVisible);  // unseen, it works all the same

  Vector2 Size() const;  // as it is shown, in units
  void SetScale(float scale);
  void SetIsLeftHandedMode(bool isLeftHanded);                        // in the lower right corner
  Vector2 GetRelativeToWidgetPosition(Vector2 screenPosition) const;  // from the middle of the disc

  virtual void OnJumpButtonClicked();
  virtual void OnJumpButtonPressed(bool state);

  void OnCreated() override;
  void OnDisabled() override;

 private:
  static constexpr int kNoFinger = -1;

  void AddButton(Button button, const char* name, const char* icon);
  void ButtonOnPress(bool state, Button button);
  void OnFingerDown(int finger, Vector2 pixel);
  void UpdatePosition(Vector2 pixel);
  void ChangePosition(Vector2 position);

  FingerGesturesWrapper& _gestures;
  Ui _background;
  int _finger = kNoFinger;
  bool _buttonPressed = false;  // the finger is not followed meanwhile
  bool _isJumpHeld = false;
};
