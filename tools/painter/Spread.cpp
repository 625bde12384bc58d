#include "Spread.h"

// Each next point is the best of some tries: far from all others. So nothing clusters, and nothing looks like a grid.
std::vector<Point> SpreadPoints(const Canvas& canvas, Random& random, int count, float flat) {
  std::vector<Point> points;
  while (int(points.size()) < count) {
    Point best{};
    float bestDistance = -1;
    for (int attempt = 0; attempt < 24; attempt++) {
      const Point candidate{random.Below(canvas.Width()), random.Below(canvas.Height())};
      float distance = 1e9f;
      for (const Point& point : points) {
        distance = std::min(distance, std::hypot(Across(point.x, candidate.x, canvas.Width()),
                                                 Across(point.y, candidate.y, canvas.Height()) * flat));
      }
      if (distance > bestDistance) {
        best = candidate;
        bestDistance = distance;
      }
    }
    points.push_back(best);
  }
  return points;
}
