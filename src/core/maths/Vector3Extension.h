// Small helpers for points of the scene.
#pragma once

#include <cmath>
#include <optional>

#include "engine/Maths.h"

namespace Vector3Extension {

inline constexpr float Epsilon = 0.1f;

// Whether each coordinate differs by less than the precision.
inline bool EqualToByPrecision(Vector3 a, Vector3 b, float precision) {
  return std::abs(a.x - b.x) < precision && std::abs(a.y - b.y) < precision && std::abs(a.z - b.z) < precision;
}
inline bool EqualTo(Vector3 a, Vector3 b) {
  return EqualToByPrecision(a, b, Epsilon);
}

constexpr Vector3 InvertXCoord(Vector3 a) {
  return Vector3(-a.x, a.y, a.z);
}

constexpr float SquareDistanceTo(Vector3 a, Vector3 b) {
  float x = b.x - a.x, y = b.y - a.y, z = b.z - a.z;
  return x * x + y * y + z * z;
}

// Where the segment from a to b, both ends included, crosses the plane on which the given axis has the value. None when
// it does not, or runs nearly along the plane.
inline std::optional<Vector3> GetIntermediateWithAxisValue(int axis, Vector3 a, Vector3 b, float value) {
  Vector3 way = b - a;
  if (way[axis] * way[axis] < 1e-7f) return std::nullopt;
  float part = (value - a[axis]) / way[axis];
  if (part < 0 || part > 1) return std::nullopt;
  return a + way * part;
}
inline std::optional<Vector3> GetIntermediateWithXValue(Vector3 a, Vector3 b, float value) {
  return GetIntermediateWithAxisValue(0, a, b, value);
}
inline std::optional<Vector3> GetIntermediateWithYValue(Vector3 a, Vector3 b, float value) {
  return GetIntermediateWithAxisValue(1, a, b, value);
}
inline std::optional<Vector3> GetIntermediateWithZValue(Vector3 a, Vector3 b, float value) {
  return GetIntermediateWithAxisValue(2, a, b, value);
}

}  // namespace Vector3Extension
