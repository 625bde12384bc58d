// Turns a mob towards a point and walks it there.
//
//   mob.MoveHelper().SetMoveTo(point, speed);    // on each tick of the way, by its navigation
//   mob.MoveHelper().Stop();
#pragma once

#include "engine/Maths.h"

class Mob;

class MoveEntityHelper {
 public:
  explicit MoveEntityHelper(Mob& mob) : _mob(mob) {}

  void SetMoveTo(Vector3 destination, float speed);
  void Stop();
  bool IsUpdate() const { return _isUpdate; }  // is on its way

  void OnUpdate();  // on each tick

 private:
  void Walk(Vector3 way);
  void Rest();

  Mob& _mob;
  Vector3 _destination{0};
  float _speed = 0;
  bool _isUpdate = false;
  double _restsUntil = 0;  // the end of its idle animation, in seconds of frame time
};
