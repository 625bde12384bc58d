/*
 * Builds a tile once, switched off, and then slides it in or puts it back outside by SetEnabled.
 */
#include "frontend/menu/CrossAd.h"

#include "engine/interface/Pointer.h"

namespace {

constexpr float kSlideSeconds = 0.7f;

}  // namespace

void CrossAd::OnCreated() {
  Listen(Object().Add<Touchable>().Clicked, [this] { Clicked.Raise(*this); });
  Build(Ui(Object()));
  SetEnabled(false);
}

void CrossAd::SetEnabled(bool enabled) {
  // A tile of 180 by 180 rests at (90, -90) and waits at (-108, 108).
  const Vector3 outward(Background().Size() * Vector2(-1, 1), 0);
  _slide.Stop();
  Object().SetActive(enabled);
  if (enabled) {
    _slide = Tweens::Move(Object(), outward * -0.5f, kSlideSeconds, {.easing = Easing::BounceOut});
  } else {
    Object().SetLocalPosition(outward * 0.6f);
  }
  OnSwitched();
}
