/*
 * Eases a mob's head towards a goal angle. LookAt and LookAhead just store _goal and set
 * _isTurning; OnFrame does the turning and clears the flag on arrival, after which it returns at
 * once until the next call.
 */
#include "entities/ai/HeadTurner.h"

#include "core/maths/MathUtils.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"

void HeadTurner::SetHead(SceneObject* head) {
  _head = head;
  if (head) _ahead = Vector2(ToEuler(head->LocalRotation()));
}

void HeadTurner::LookAt(Vector3 point) {
  constexpr Vector2 kLimits{85, 70};
  if (!_head) return;
  // The goal is a local rotation, so the way is first brought into the space of the head's parent.
  const Vector3 way = glm::conjugate(_head->Parent()->Rotation()) * (point - _head->Position());
  const Vector3 angles = ToEuler(LookRotation(way));
  const auto within = [](float angle, float limit) {
    return angle == 180 ? limit : MathUtils::ClampAngle(angle, limit);
  };
  _goal = {within(angles.x, kLimits.x), within(angles.y, kLimits.y)};
  _isTurning = true;
}

void HeadTurner::LookAhead() {
  _goal = _ahead;
  _isTurning = static_cast<bool>(_head);
}

void HeadTurner::OnFrame() {
  constexpr float kSmoothTime = 0.1f, kMaxAngularSpeed = 250, kRotationThreshold = 0.99f;
  constexpr Vector3 kForward{0, 0, 1};
  if (!_isTurning) return;
  const Quaternion now = _head->LocalRotation(), goal = FromEuler({_goal, 0});
  // 0.99 is the cosine of about 8 degrees: nearer than that, the head snaps to the goal.
  _isTurning = glm::dot(now * kForward, goal * kForward) <= kRotationThreshold;
  if (!_isTurning) return _head->SetLocalRotation(goal);

  Vector2 angles(ToEuler(now));
  for (int axis = 0; axis < 2; ++axis) {
    angles[axis] = SmoothDampAngle(angles[axis], _goal[axis], _velocity[axis], kSmoothTime, kMaxAngularSpeed,
                                   Time::FrameSeconds());
  }
  _head->SetLocalRotation(FromEuler({angles, 0}));
}
