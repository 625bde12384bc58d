// The ring of dots that turns while something completes in the background. It takes no touches.
//
//   _loader = Loader::AddTo(ui);      // in the middle of layers; off at first
//   _loader->SetEnabled(true);
#pragma once

#include "ui/Ui.h"

class Loader : public Component {
 public:
  static Control<Loader> AddTo(const Ui& ui, std::string name = "Loader");

  int SpriteCount = 12;  // steps in one turn

  bool Enabled() const { return _enabled; }  // as it was last asked for
  void SetEnabled(bool enabled);

  void OnEnabled() override;

 private:
  Routine Spin();

  int _step = 0;
  bool _enabled = false;
};
