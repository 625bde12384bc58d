/*
 * Keeps the value in the bar, which stretches its fill to it, and lets the slider round it to
 * steps and put the knob there. Touches and code both go through SetValue; a touch raises Moved
 * after Changed, and only if the rounded value differs.
 */
#include "ui/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "ui/Theme.h"

namespace {

float ClampToUnit(float value) {
  return value > 0 ? std::min(value, 1.0f) : 0;  // 0 for NaN, too
}

}  // namespace

void FillBar::SetValue(float value) {
  _value = ClampToUnit(value);
  SceneObject* track = &Object();
  _fill.SetAnchors({{track, 0}, {track, _value}, {track, 0}, {track, 1}});
}

void Slider::OnCreated() {
  Touchable::OnCreated();
  SetKeepsDrags(true);
  PlaceKnob();
}

void Slider::SetValue(float value) {
  value = ClampToUnit(value);
  // With 5 steps, 0.6 * 4 = 2.4 rounds to 2, and 2 / 4 gives 0.5.
  if (_steps > 1) value = std::round(value * float(_steps - 1)) / float(_steps - 1);
  if (value == Value()) return;
  _track.SetValue(value);
  PlaceKnob();
  Changed.Raise(value);
}

void Slider::SetSteps(int steps) {
  _steps = steps;
  // Sets the present value again to round it to the new steps, which may raise Changed.
  SetValue(Value());
}

int Slider::Step() const {
  return int(std::lround(Value() * float(std::max(_steps - 1, 1))));
}

void Slider::PlaceKnob() {
  SceneObject* track = &_track.Object();
  _knob.SetAnchors({.left = {track, Value(), -Theme::Knob / 2}, .bottom = {track, 0.5f, -Theme::Knob / 2}});
}

void Slider::FollowFinger() {
  const Rectangle area = _track.Object().Find<Widget>()->Area();
  const float before = Value();
  // A finger beyond the track's ends gives less than 0 or more than 1, which SetValue clamps.
  SetValue((_track.Object().ToLocal({FingerPlace(), 0}).x - area.x) / area.width);
  if (Value() != before) Moved.Raise(Value());
}

void Slider::OnPressed(bool pressed) {
  if (pressed) FollowFinger();
  Touchable::OnPressed(pressed);
}

void Slider::OnDragged(Vector2 way) {
  FollowFinger();
  Touchable::OnDragged(way);
}

void Slider::OnHovered(bool hovered) {
  _knob.SetLightened(hovered ? Theme::HoverLight : 0);
  Touchable::OnHovered(hovered);
}
