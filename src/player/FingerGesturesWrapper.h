// What fingers do on the screen: drag, rest, tap. One component of the game's scene; whoever follows fingers listens:
//
//   Listen(gestures.Tap, [this](int finger, Vector2 pixel) { ... });
//
// Within 1.5 mm of where it went down a finger taps or rests. Farther it drags, until it is lifted. It rests when it
// has stayed within 0.4 mm for a moment.
//
// It tells of fingers everywhere, over the controls too: each listener knows its part of the screen. Pixels are counted
// from the lower left corner.
#pragma once

#include <map>

#include "engine/Event.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"

struct Touch;

class FingerGesturesWrapper : public Component {
 public:
  Event<int, Vector2> FingerDown, FingerMove, FingerUp;  // FingerMove in each frame in which it does not rest
  // It has been down for 0.3 s and is still: once, then in each frame, then once as it moves on or is lifted.
  Event<int, Vector2> FingerStationaryBegin, FingerStationary, FingerStationaryEnd;
  Event<int, Vector2> Tap;                                    // after FingerUp
  Event<int, Vector2, Vector2> DragBegin, DragMove, DragEnd;  // with the way since the last frame
  Event<> PinchBegin, PinchEnd;
  Event<Vector2, float> PinchMove;

  // Whether the finger went down on a button, a window or another control. Such a one never digs, builds or looks.
  bool BeganOnControl(int finger) const;
  // The finger that was last told of, while it is down and inside these pixels; else the smallest int.
  int GetCurrentFingerIndexWithinRect(const Rectangle& screenRect) const;

  void OnInput() override;

 private:
  struct Finger {
    bool mayTap = false, isStationary = false, isDragging = false;
    Vector2 start{0}, place{0};
    Vector2 rest{0};        // it is still while it stays near
    float restSeconds = 0;  // how long it had been down when it came there
  };
  void Hold(const Touch& touch);
  void Lift(const Touch& touch);
  void Pinch();

  std::map<int, Finger> _fingers;  // that are down
  int _current = 0;
  bool _isPinching = false;
};
