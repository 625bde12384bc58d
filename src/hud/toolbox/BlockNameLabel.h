// The name of what the player has just taken into the hand, above the hot bar. It fades by itself.
#pragma once

#include "engine/animation/Tween.h"
#include "ui/Ui.h"

class BlockNameLabel : public Component {
 public:
  void SetText(std::string_view text);  // shows it anew
  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled) { Object().SetActive(enabled); }

 private:
  Tween _fade;
};
