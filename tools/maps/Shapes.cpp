#include "Shapes.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>
#include <vector>

#include "core/maths/MathUtils.h"

namespace Shapes {

void Box(Vector3i from, Vector3i to, const Put& put) {
  for (int x = std::min(from.x, to.x); x <= std::max(from.x, to.x); ++x)
    for (int y = std::min(from.y, to.y); y <= std::max(from.y, to.y); ++y)
      for (int z = std::min(from.z, to.z); z <= std::max(from.z, to.z); ++z) put({x, y, z});
}

void Walls(Vector3i from, Vector3i to, const Put& put) {
  Box(from, to, [&](Vector3i cell) {
    if (cell.x == from.x || cell.x == to.x || cell.z == from.z || cell.z == to.z) put(cell);
  });
}

void Line(Vector3i from, Vector3i to, const Put& put) {
  const Vector3i way = to - from;
  const int steps = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z), 1});
  for (int i = 0; i <= steps; ++i) {
    const Vector3 point = Vector3(from) + Vector3(way) * (static_cast<float>(i) / static_cast<float>(steps));
    put({MathUtils::RoundToInt(point.x), MathUtils::RoundToInt(point.y), MathUtils::RoundToInt(point.z)});
  }
}

void Ball(Vector3i middle, float radius, float halfHeight, const Put& put) {
  const Vector3 reach = Vector3(radius, halfHeight, radius) + 0.45f;
  const Vector3i corner(reach);
  Box(middle - corner, middle + corner, [&](Vector3i cell) {
    if (glm::length(Vector3(cell - middle) / reach) <= 1) put(cell);
  });
}

void Round(Vector3i foot, float radius, int height, const Put& put) {
  for (int i = 0; i < std::abs(height); ++i) Ball(foot + Vector3i(0, height < 0 ? -i : i, 0), radius, 0, put);
}

void Ring(Vector3i foot, float radius, int height, const Put& put) {
  Round(foot, radius, height, [&](Vector3i cell) {
    if (std::hypot(cell.x - foot.x, cell.z - foot.z) > radius - 0.7f) put(cell);
  });
}

void Cone(Vector3i foot, float radius, int height, const Put& put) {
  const int layers = std::abs(height);
  for (int i = 0; i < layers; ++i) {
    const float left = 1 - static_cast<float>(i) / static_cast<float>(std::max(layers - 1, 1));
    Ball(foot + Vector3i(0, height < 0 ? -i : i, 0), radius * left, 0, put);
  }
}

void Roof(Vector3i from, Vector3i to, const Put& tile, const Put& gable) {
  for (int x = from.x; x <= to.x; ++x) {
    const int y = from.y + std::min(x - from.x, to.x - x);
    Box({x, y, from.z}, {x, y, to.z}, tile);
    if (y == from.y) continue;
    for (int z : {from.z + 1, to.z - 1}) Box({x, from.y, z}, {x, y - 1, z}, gable);
  }
}

void Maze(Vector3i corner, int cells, int height, Randomizer& random, const Put& put) {
  constexpr int kCell = 3;
  const int side = cells * kCell;
  std::unordered_set<Vector3i> open;  // measured from the corner
  std::vector<Vector3i> trail{{1, 0, 1}};
  while (!trail.empty()) {
    const Vector3i here = trail.back();
    std::vector<Vector3i> onward;
    for (Vector3i way : {Vector3i::Forward, Vector3i::Back, Vector3i::Left, Vector3i::Right}) {
      const Vector3i next = here + way * kCell;
      if (next.x > 0 && next.z > 0 && next.x < side && next.z < side && !open.contains(next)) onward.push_back(next);
    }
    if (onward.empty()) {
      trail.pop_back();
      continue;
    }
    trail.push_back(onward[random.Next(static_cast<int>(onward.size()))]);
    Line(here, trail.back(),
         [&](Vector3i step) { Box(step, step + Vector3i(1, 0, 1), [&](Vector3i cell) { open.insert(cell); }); });
  }
  Box({0, 0, 0}, {side, height - 1, side}, [&](Vector3i cell) {
    if (!open.contains({cell.x, 0, cell.z})) put(corner + cell);
  });
}

}  // namespace Shapes
