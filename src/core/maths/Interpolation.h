// Nothing in the game uses this yet.
// Values between given ones.
#pragma once

namespace Interpolation {

inline constexpr float Fftn = 1.0f / 15;

// From q00 at 0 to q01 at 15.
constexpr float Lerp15(float x, float q00, float q01) {
  return q00 + (q01 - q00) * x * Fftn;
}

// From q00 at a to q01 at b.
constexpr float Lerp(float x, float a, float b, float q00, float q01) {
  return ((b - x) * q00 + (x - a) * q01) / (b - a);
}

// Between the corners of a box, named by x, y and z: fifteenths along x and z, from y1 to y2 along y.
constexpr float TriLerp(float x, float y, float z, float q000, float q001, float q010, float q011, float q100,
                        float q101, float q110, float q111, float y1, float y2) {
  float below = Lerp15(z, Lerp15(x, q000, q100), Lerp15(x, q001, q101));
  float above = Lerp15(z, Lerp15(x, q010, q110), Lerp15(x, q011, q111));
  return Lerp(y, y1, y2, below, above);
}

}  // namespace Interpolation
