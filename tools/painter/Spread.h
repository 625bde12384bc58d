// What makes patterns look grown: soft hills, and points that keep their distance. Both join at the canvas's edges.
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "Brush.h"

// Hills of about -1 to 1, `size` texels wide: waves that fit the canvas a whole number of times.
class Noise {
 public:
  Noise(const Canvas& canvas, Random& random, Range size) {
    const int across = std::max(1L, std::lround(canvas.Width() / size.low / 2));
    const int down = std::max(1L, std::lround(canvas.Height() / size.high / 2));
    while (_waves.size() < 9) {
      const int x = random.Whole(2 * across + 1) - across, y = random.Whole(2 * down + 1) - down;
      const float pace = std::hypot(x / float(across), y / float(down));
      if (pace < 0.5f || pace > 1.45f) continue;
      _waves.push_back({x * kTurn / canvas.Width(), y * kTurn / canvas.Height(), random.Below(kTurn)});
    }
  }

  float At(float x, float y) const {
    float height = 0;
    for (const Wave& wave : _waves) height += std::sin(x * wave.x + y * wave.y + wave.start);
    return height * 0.3f;
  }

 private:
  static constexpr float kTurn = 2 * 3.14159265f;
  struct Wave {
    float x, y, start;
  };
  std::vector<Wave> _waves;
};

struct Point {
  float x, y;
};

// The way from one place to another over the nearest edge.
inline float Across(float from, float to, int size) {
  const float way = to - from;
  return way - size * std::round(way / size);
}

// With flat=2 they keep twice the distance sideways.
std::vector<Point> SpreadPoints(const Canvas& canvas, Random& random, int count, float flat = 1);
