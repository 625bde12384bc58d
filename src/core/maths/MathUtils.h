// Rounding and angles as the voxel world uses them.
#pragma once

#include <cmath>

namespace MathUtils {

// The largest integer not above the value, which must fit one.
constexpr int FastFloor(float value) {
  int cut = static_cast<int>(value);
  return static_cast<float>(cut) > value ? cut - 1 : cut;
}

// Halves round up: 2.5 gives 3, -2.5 gives -2.
constexpr int RoundToInt(float value) {
  return FastFloor(value + 0.5f);
}

// An angle in degrees, wrapped into [0, 360).
inline float Clamp0360(float angle) {
  float wrapped = angle - 360 * std::ceil(angle / 360);
  return wrapped < 0 ? wrapped + 360 : wrapped;
}

// Keeps an angle from 0 to 360 within so many degrees on either side of 0.
constexpr float ClampAngle(float angle, float limit) {
  if (angle > 180 && 360 - angle > limit) return 360 - limit;
  if (angle > limit && angle < 180 && angle < 360 - limit) return limit;
  return angle;
}

}  // namespace MathUtils
