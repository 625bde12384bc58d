// Makes the picture on its object spin when it is tapped five times quickly: the logo. Other tweens that move the
// picture belong on its parent.
#pragma once

#include "engine/animation/Tween.h"
#include "engine/interface/Pointer.h"

class UITextureMakeRoll : public Touchable {
 public:
  bool IsRolling() const { return _roll.IsRunning(); }

  void OnClick() override;
  void OnDisabled() override { _roll.Finish(); }

 private:
  void Roll();

  int _clickCounter = 0;
  double _lastTime = 0;
  Tween _roll;
};
