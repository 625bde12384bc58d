// Boxes around what is drawn.
#pragma once

#include <limits>

#include "engine/Maths.h"

// Around nothing: any point makes it a real one.
constexpr Box kEmptyBox{Vector3(std::numeric_limits<float>::max()), Vector3(std::numeric_limits<float>::lowest())};

inline bool IsEmpty(const Box& box) {
  return box.min.x > box.max.x;
}

inline void Include(Box& box, Vector3 point) {
  box.min = glm::min(box.min, point);
  box.max = glm::max(box.max, point);
}

inline void Include(Box& box, const Box& other) {
  box.min = glm::min(box.min, other.min);
  box.max = glm::max(box.max, other.max);
}

// The box along the axes around a box that was moved and turned.
inline Box Moved(const Box& box, const Matrix4& place) {
  if (IsEmpty(box)) return box;
  Vector3 center = place * Vector4(box.Center(), 1), half = box.Size() * 0.5f;
  Vector3 reach = glm::abs(Vector3(place[0])) * half.x + glm::abs(Vector3(place[1])) * half.y +
                  glm::abs(Vector3(place[2])) * half.z;
  return {center - reach, center + reach};
}
