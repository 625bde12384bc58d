#include "player/FingerGesturesWrapper.h"

#include <utility>

#include "engine/interface/Interface.h"
#include "engine/platform/Input.h"

namespace {

constexpr float kRestSeconds = 0.3f;  // a shorter touch can be a tap, a longer one can rest

}  // namespace

void FingerGesturesWrapper::OnInput() {
  for (const Touch& touch : Input::Touches()) {
    switch (touch.phase) {
      case Touch::Phase::Began:
        _fingers[touch.finger] = {.start = touch.position};
        FingerDown.Raise(touch.finger, touch.position);
        break;
      case Touch::Phase::Held:
        Hold(touch);
        break;
      case Touch::Phase::Ended:
        Lift(touch);
        break;
    }
  }
  Pinch();
}

void FingerGesturesWrapper::Hold(const Touch& touch) {
  constexpr float kStillPixels = 3, kDragUnits = 4;
  Finger& finger = _fingers[touch.finger];

  const bool rests = glm::length(touch.movement) < kStillPixels && touch.seconds > kRestSeconds;
  const bool rested = std::exchange(finger.isStationary, rests);
  if (rests) {
    (rested ? FingerStationary : FingerStationaryBegin).Raise(touch.finger, touch.position);
  } else {
    (rested ? FingerStationaryEnd : FingerMove).Raise(touch.finger, touch.position);
  }

  const Vector2 way = touch.position - finger.start;
  if (finger.isDragging) {
    if (touch.movement != Vector2(0)) DragMove.Raise(touch.finger, touch.position, touch.movement);
  } else if (glm::length(way) * Interface::UnitsPerPixel() > kDragUnits) {
    finger.isDragging = true;
    DragBegin.Raise(touch.finger, touch.position, way);
  }
}

void FingerGesturesWrapper::Lift(const Touch& touch) {
  const Finger finger = _fingers[touch.finger];
  _fingers.erase(touch.finger);
  FingerUp.Raise(touch.finger, touch.position);
  const bool isStill = glm::length(touch.movement) * Interface::UnitsPerPixel() < 1;
  if (isStill && touch.seconds < kRestSeconds) Tap.Raise(touch.finger, touch.position);
  if (finger.isStationary) FingerStationaryEnd.Raise(touch.finger, touch.position);
  if (finger.isDragging) DragEnd.Raise(touch.finger, touch.position, touch.movement);
}

void FingerGesturesWrapper::Pinch() {
  const auto& pinch = Input::CurrentPinch();
  if (std::exchange(_isPinching, pinch.has_value()) != pinch.has_value()) (pinch ? PinchBegin : PinchEnd).Raise();
  if (pinch) PinchMove.Raise(pinch->position, pinch->movement);
}
