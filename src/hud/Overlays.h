// What lies over the whole view and the HUD, but behind the windows: the black of sleep, respawning and leaving, with
// which a world also begins, and the red flash of a hit.
#pragma once

#include "engine/animation/Tween.h"
#include "ui/Ui.h"

class Overlays : public Component {
 public:
  static Control<Overlays> AddTo(const Ui& ui);

  // To black, or back to the world. While it is black or turning so, nothing under it can be touched.
  void Fading(bool fadeOut, float duration);
  bool Fade() const { return _fade; }

  void Flash();  // unless the last one still runs

  void OnCreated() override;

 private:
  Ui _black, _red;
  Tween _fading, _flash;
  bool _fade = true;
};
