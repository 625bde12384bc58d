#include "ui/TweenColorExt.h"

#include "ui/Ui.h"

void TweenColor::Play() {
  const auto tint = [ui = Ui(Object())](Color color) { ui.Tint(color); };
  _tween.Stop();
  tint(From);
  _tween = Tweens::Blend(Object(), From, To, Duration, tint, {.delay = Delay, .done = [this] { Finished.Raise(); }});
}

void TweenColorExt::FadeTo(TweenColor& tween, Color fadeFrom, Color fadeTo) {
  tween.From = fadeFrom;
  tween.To = fadeTo;
  tween.Play();
}

void TweenColorExt::Fade(TweenColor& tween) {
  tween.Play();
}
