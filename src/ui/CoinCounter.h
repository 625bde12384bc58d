// A number of coins. It swells green when there are more, and shrinks red when there are fewer.
#pragma once

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

class UILabelAdvanced;

class CoinCounter : public Component {
 public:
  explicit CoinCounter(UILabelAdvanced& label) : _label(label) {}

  int Amount() const { return _amount; }
  void SetAmount(int amount);  // without the pulse while it is hidden
  void SetAmountWithoutPulse(int amount);

  void OnCreated() override { SetAmountWithoutPulse(0); }
  void OnDisabled() override { _pulse.Finish(); }

 private:
  UILabelAdvanced& _label;
  int _amount = 0;
  Tween _pulse;
};
