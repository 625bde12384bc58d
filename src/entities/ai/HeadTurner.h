// Turns the head of a mob smoothly, frame by frame, and no further than a neck goes. Without a head it does
// nothing.
//
//   mob.HeadTurner().LookAt(player.Position());      // again whenever the point has moved
//   mob.HeadTurner().LookAhead();
#pragma once

#include "engine/Handle.h"
#include "engine/Maths.h"

class SceneObject;

class HeadTurner {
 public:
  void SetHead(SceneObject* head);  // as it is now, it looks ahead

  void LookAt(Vector3 point);
  void LookAhead();

  void OnFrame();

 private:
  Handle<SceneObject> _head;
  // Degrees about x and y.
  Vector2 _ahead{0}, _goal{0}, _velocity{0};
  bool _isTurning = false;
};
