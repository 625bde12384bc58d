#include "game/room/Angles.h"

#include <array>
#include <cmath>

#include <fmt/format.h>

#include "core/log/SLogger.h"

namespace Angles {
namespace {

constexpr float HALF_OF_PI = 1.5707964f, PI = 3.1415927f, ONE_AND_HALF_OF_PI = 4.712389f;
constexpr float MOVE_STEP = 0.01f;

using Table = std::array<Vector3, 629>;  // by hundredths of a radian

double KeyOf(float angle) {
  return std::nearbyint(double(angle) * 100);
}

// Each angle gets the first point of a grid that lies in its direction. The sums drift, so no point is the origin.
Table InitTable() {
  Table table;
  table.fill(Vector3(0));
  for (float x = -1; x <= 1; x += MOVE_STEP) {
    for (float z = -1; z <= 1; z += MOVE_STEP) {
      Vector3& at = table[size_t(KeyOf(GetAngle(x, z)))];
      if (at == Vector3(0)) at = {x, 0, z};
    }
  }
  table.back() = table.front();
  return table;
}

}  // namespace

float GetAngle(float atX, float atZ) {
  const float r = std::sqrt(atX * atX + atZ * atZ);
  if (!(r > 0) || std::abs(atX) > 1 || std::abs(atZ) > 1) return 0;
  const float fromLeft = std::acos(-atX / r);
  const float angle = atX < 0    ? HALF_OF_PI + (atZ < 0 ? fromLeft : -fromLeft)
                      : atZ <= 0 ? PI + std::acos(-atZ / r)
                                 : ONE_AND_HALF_OF_PI + PI - fromLeft;
  return std::isnan(angle) ? 0 : angle;
}

Vector3 GetAt(float angle) {
  static const Table table = InitTable();
  const double key = KeyOf(angle);
  if (key >= 0 && key < double(table.size())) return table[size_t(key)];
  SLogger::LogError(fmt::format("There is no direction for the angle {}", angle));
  return Vector3(0);
}

}  // namespace Angles
