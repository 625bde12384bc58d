/*
 * Two pictures share one full-screen layer, and each has a tween of its own that drives its alpha
 * and then settles whether it stays shown.
 */
#include "hud/Overlays.h"

#include <algorithm>

namespace {

constexpr int kDepth = 100;  // over all of the HUD

}  // namespace

Control<Overlays> Overlays::AddTo(const Ui& ui) {
  return ui.Layers("Overlays").FullScreen().Depth(kDepth).Add<Overlays>();
}

void Overlays::OnCreated() {
  const Ui layers(Object());
  _red = layers.Image("Damage", "hurt").Tint(Theme::DamageFlash).Hide();
  _black = layers.Image("Fade").Tint(Theme::Black);
  _black.GetWidget().SetTakesTouches(true);
}

void Overlays::Fading(bool fadeOut, float duration) {
  _fade = fadeOut;
  _black.GetWidget().SetTakesTouches(fadeOut);
  if (fadeOut) _black.Show();
  // At part 0.25 the alpha is 0.25 on the way to black and 0.75 on the way back.
  const auto blend = [this](float part) { _black.Alpha(_fade ? part : 1 - part); };
  blend(0);
  _fading.Stop();
  _fading = Tweens::Run(Object(), duration, blend, {.done = [this] { _black.SetShown(_fade); }});
}

void Overlays::Flash() {
  constexpr float kStrongest = 0.75f, kRise = 0.2f;  // the rest of its time it ebbs
  if (_flash.IsRunning()) return;
  _red.Alpha(0).Show();
  // The two ramps meet at part 0.2, the peak. At 0.1 and again at 0.6 the smaller one is 0.5, so
  // the alpha is 0.375.
  const auto blend = [this](float part) { _red.Alpha(kStrongest * std::min(part / kRise, (1 - part) / (1 - kRise))); };
  _flash = Tweens::Run(Object(), Theme::DamageFlashTime, blend, {.done = [this] { _red.Hide(); }});
}
