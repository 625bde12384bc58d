// Values from 0 to 1: a bar that shows one, and a slider that sets one.
#pragma once

#include "engine/interface/Pointer.h"
#include "engine/interface/Sprite.h"

class FillBar : public Component {
 public:
  explicit FillBar(Sprite& fill) : _fill(fill) {}

  float Value() const { return _value; }
  void SetValue(float value);
  void SetColor(Color color) { _fill.SetTint(color); }

  void OnCreated() override { SetValue(0); }

 private:
  Sprite& _fill;
  float _value = 0;
};

class Slider : public Touchable {
 public:
  Slider(FillBar& track, Sprite& knob) : _track(track), _knob(knob) {}

  float Value() const { return _track.Value(); }
  void SetValue(float value);
  Event<float> Changed;  // by anybody
  Event<float> Moved;    // by the player; `Pressed` tells when he lets go

  // How many values there are, with both ends; 0 is any.
  void SetSteps(int steps);
  int Step() const;  // from 0

  FillBar& Track() const { return _track; }

  void OnCreated() override;
  void OnPressed(bool pressed) override;
  void OnDragged(Vector2 way) override;
  void OnHovered(bool hovered) override;

 private:
  void FollowFinger();
  void PlaceKnob();

  FillBar& _track;
  Sprite& _knob;
  int _steps = 0;
};
