#include "ui/UITextureMakeRoll.h"

#include <utility>

#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/interface/Widget.h"
#include "engine/scene/SceneObject.h"

void UITextureMakeRoll::OnClick() {
  constexpr double kLongestGap = 0.5;
  constexpr int kClicks = 5;
  const double gap = Time::Seconds() - std::exchange(_lastTime, Time::Seconds());
  _clickCounter = gap >= kLongestGap ? 1 : _clickCounter + 1;
  if (_clickCounter >= kClicks && !IsRolling()) Roll();
  Touchable::OnClick();
}

void UITextureMakeRoll::Roll() {
  constexpr float kSeconds = 1;
  _clickCounter = 0;
  Widget& picture = *Object().Find<Widget>();
  const Vector2 pivot = picture.Pivot();
  const Quaternion rotation = Object().LocalRotation();
  const float from = ToEuler(rotation).z;
  const int sign = Random::Sign();
  const float way = float(sign * Random::Int(2, 4)) * 360;
  picture.SetPivotInPlace(Vector2(0.5f));

  const auto turn = [this, from, way](float part) { Object().SetLocalRotation(FromEuler({0, 0, from + way * part})); };
  const auto restore = [this, &picture, pivot, rotation] {
    Object().SetLocalRotation(rotation);
    picture.SetPivotInPlace(pivot);
  };
  _roll = Tweens::Run(Object(), kSeconds, turn, {.easing = Easing::QuadOut, .done = restore});
}
