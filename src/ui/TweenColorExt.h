// Nothing in the game uses this yet.
// The tint of a widget that glides between two colours, again and again: a flash when hurt, a name that fades.
//
//   TweenColor& flash = sprite.Object().Add<TweenColor>(0.5f);
//   TweenColorExt::FadeTo(flash, Theme::Danger, Theme::Clear);
#pragma once

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

class TweenColor : public Component {
 public:
  explicit TweenColor(float seconds) : Duration(seconds) {}

  Color From, To;
  float Duration, Delay = 0;
  Event<> Finished;

  void Play();  // from its beginning
  void Stop() { _tween.Stop(); }
  bool IsPlaying() const { return _tween.IsRunning(); }

 private:
  Tween _tween;
};

namespace TweenColorExt {

void FadeTo(TweenColor& tween, Color fadeFrom, Color fadeTo);
void Fade(TweenColor& tween);  // with the colours that it has

}  // namespace TweenColorExt
