#include "entities/ai/MoveEntityHelper.h"

#include "engine/Time.h"
#include "entities/mobs/Mob.h"
#include "entities/models/ModelBase.h"

void MoveEntityHelper::SetMoveTo(Vector3 destination, float speed) {
  _destination = destination;
  _speed = speed;
  _isUpdate = true;
}

void MoveEntityHelper::Stop() {
  _isUpdate = false;
  if (_mob.Model().IsPlaying("Walk")) _mob.Model().Stop();
}

void MoveEntityHelper::OnUpdate() {
  _mob.MoveStrafing = 0;
  if (!_isUpdate) return;
  const Vector3 way = _destination - _mob.NextPosition();
  if (way.x * way.x + way.z * way.z >= 1) {
    Walk(way);
  } else {
    Rest();
  }
}

void MoveEntityHelper::Walk(Vector3 way) {
  _mob.MoveStrafing = _speed;
  _restsUntil = 0;
  // It ends one turn before it begins another, and walks the way that it faces meanwhile.
  if (!_mob.IsTurning()) _mob.Rotate({0, ToEuler(LookRotation(way)).y, 0});
  ModelBase& model = _mob.Model();
  if (!model.IsPlaying("Walk") && !model.IsPlaying("Attack")) model.Play("Walk", _mob.SpeedModifier);
}

// Beside its prey it arrives again and again: idle animations must not pile up.
void MoveEntityHelper::Rest() {
  _mob.PathNavigate().ClearPathEntity();
  if (Time::Seconds() < _restsUntil || _mob.Model().IsPlaying("Attack")) return;
  _restsUntil = Time::Seconds() + static_cast<double>(_mob.PlayIdleAnimation());
}
