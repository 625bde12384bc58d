/*
 * Finds where a segment first meets a box's surface, by cutting it with the planes of the six
 * faces and keeping the nearest cut that lies on a face; also formats a box as text.
 */
#include "core/maths/AABB.h"

#include <array>

#include <fmt/format.h>

#include "core/maths/Vector3Extension.h"

namespace {

struct Plane {
  int axis;
  float value;
  int side;
};

bool IsInsideOnOtherAxes(const AABB& box, Vector3 point, int axis) {
  // Skips the plane's own axis, as rounding may leave the computed point slightly off the plane.
  return (axis == 0 || (box.MinX <= point.x && point.x <= box.MaxX)) &&
         (axis == 1 || (box.MinY <= point.y && point.y <= box.MaxY)) &&
         (axis == 2 || (box.MinZ <= point.z && point.z <= box.MaxZ));
}

}  // namespace

std::optional<AABB::Intercept> AABB::CalculateIntercept(Vector3 from, Vector3 to) const {
  using namespace Vector3Extension;
  const std::array<Plane, 6> planes{
      {{0, MinX, 4}, {0, MaxX, 5}, {1, MinY, 0}, {1, MaxY, 1}, {2, MinZ, 2}, {2, MaxZ, 3}}};

  std::array<std::optional<Vector3>, 6> crossings;
  std::optional<Vector3> nearest;
  for (size_t i = 0; i < planes.size(); ++i) {
    std::optional<Vector3> crossing = GetIntermediateWithAxisValue(planes[i].axis, from, to, planes[i].value);
    if (!crossing || !IsInsideOnOtherAxes(*this, *crossing, planes[i].axis)) continue;
    crossings[i] = crossing;
    if (!nearest || SquareDistanceTo(from, *crossing) < SquareDistanceTo(from, *nearest)) nearest = crossing;
  }
  // Also the result for a segment that stays strictly inside; one that starts there and leaves
  // gives its exit.
  if (!nearest) return std::nullopt;

  // At an edge or a corner the last side wins.
  Intercept hit{*nearest, 0};
  // Needs the final nearest, hence a second pass. Where MinX meets MaxY, side 4 is set first, then
  // 1 replaces it.
  for (size_t i = 0; i < planes.size(); ++i)
    if (crossings[i] && SquareDistanceTo(*crossings[i], *nearest) < 1e-10f) hit.side = planes[i].side;
  return hit;
}

std::string AABB::ToString() const {
  return fmt::format("box[{:.7g}, {:.7g}, {:.7g} -> {:.7g}, {:.7g}, {:.7g}]", MinX, MinY, MinZ, MaxX, MaxY, MaxZ);
}
