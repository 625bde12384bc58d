// Takes fingers and the mouse to the widgets. A widget that takes touches hands them to the Touchable on its object:
//
//   Touchable& door = widget.Object().Add<Touchable>();
//   Listen(door.Clicked, [this] { Open(); });
//
// Everything that a finger does goes to the object on which it went down. A finger that drags clicks no more: in a list
// it does so after 16 units, 1.3 mm on a phone, or after 40 while all is in sight; elsewhere it also has to leave the
// object. A drag and the wheel reach the nearest Touchable above that scrolls, too, unless the pressed one keeps its
// drags, which then begin at once.
// Places and ways are in units below the interface's root.
#pragma once

#include "engine/Event.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

class Touchable : public Component {
 public:
  Event<bool> Pressed;  // the release comes in any case, also when the object was switched off meanwhile
  Event<> Clicked;      // after the release
  Event<> DragBegan;
  Event<Vector2> Dragged;  // the way since the last time
  Event<bool> Hovered;     // by the mouse

  Vector2 FingerPlace() const { return _fingerPlace; }  // of the last press or drag

  // One that is not usable still covers what lies behind it, but hears nothing.
  bool IsUsable() const { return _isUsable; }
  virtual void SetUsable(bool usable) { _isUsable = usable; }
  // For sliders and the like: a list around it does not scroll.
  void SetKeepsDrags(bool keeps) { _keepsDrags = keeps; }

  // Makes the widget on its object take touches. Subclasses that override it call it from theirs.
  void OnCreated() override;

  // ---- What the pointer calls; these raise the events ----
  virtual void OnPressed(bool pressed) { Pressed.Raise(pressed); }
  virtual void OnClick() { Clicked.Raise(); }
  virtual void OnDragBegan(bool /*isScrolling*/) { DragBegan.Raise(); }
  virtual void OnDragged(Vector2 way) { Dragged.Raise(way); }
  virtual void OnHovered(bool hovered) { Hovered.Raise(hovered); }

  // ---- For what scrolls ----
  virtual bool IsScrollView() const { return false; }
  virtual bool Scrolls() const { return false; }  // a list does not while all is in sight
  // A finger went down on it or on something in it. True when that only stopped it: then there is no click.
  virtual bool OnCaught() { return false; }
  virtual void OnPulled(Vector2 /*way*/) {}
  virtual void OnLetGo() {}
  virtual void OnWheel(float /*steps*/) {}

 private:
  friend class Pointer;
  Vector2 _fingerPlace{0};
  bool _isPressed = false, _isUsable = true, _keepsDrags = false;
};

class Pointer {
 public:
  static constexpr float kDragUnits = 16;

  // The engine's call in each frame, before the components' OnInput.
  static void Run();

  // For a window that comes unasked: for 0.6 s nobody can mean it, and touches press nothing.
  static void IgnoreUntilSeen();
  // Whether a touch that begins there now may press something or be a tap. Not within 0.3 s of a tap that has opened or
  // closed something there: it belongs to what that tap was on. Who goes on hammering on controls has to pause, or is
  // heard after 0.6 s.
  static bool IsMeant(Vector2 pixel);

  // Whether this finger went down on a widget that takes touches. Holds through the frame in which it is lifted.
  static bool BeganOnControl(int finger);
  // Whether a list has scrolled by this frame's turn of the wheel.
  static bool HasTakenWheel();

 private:
  struct Finger;
  static void Press(Finger& finger, Vector2 pixel);
  static void Move(Finger& finger, Vector2 pixel);
  static bool IsResting(const Finger& finger, Vector2 pixel, float way);
  static void Release(Finger& finger);
};
