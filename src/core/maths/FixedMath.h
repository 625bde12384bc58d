// Sine and cosine that shape the world. They give the same bits on every machine, for good: worlds are generated with
// them and only partly stored. The libraries' own differ in the last bit from phone to phone.
//
// Angles are radians within a million; the result is off by less than 1e-15.
#pragma once

#include <cstdint>

namespace FixedMath {

// Both are the start of the Taylor series, exact to the last bits up to an eighth of a turn.
constexpr double SinNearZero(double x) {
  double s = x * x;
  return x * (1 + s * (-1.0 / 6 +
                       s * (1.0 / 120 +
                            s * (-1.0 / 5040 +
                                 s * (1.0 / 362880 +
                                      s * (-1.0 / 39916800 + s * (1.0 / 6227020800 + s * (-1.0 / 1307674368000))))))));
}
constexpr double CosNearZero(double x) {
  double s = x * x;
  return 1 + s * (-1.0 / 2 +
                  s * (1.0 / 24 +
                       s * (-1.0 / 720 +
                            s * (1.0 / 40320 +
                                 s * (-1.0 / 3628800 + s * (1.0 / 479001600 +
                                                            s * (-1.0 / 87178291200 + s * (1.0 / 20922789888000))))))));
}

// The sine of an angle and a number of quarter turns.
constexpr double SinAfterQuarters(double angle, int64_t quarters) {
  // A quarter turn in two parts: the first has so few bits that its multiples are exact.
  constexpr double kQuarterHigh = 0x1.921fb544p+0, kQuarterLow = 0x1.0b4611a626331p-34;
  double turns = angle * (1 / (kQuarterHigh + kQuarterLow));
  int64_t nearest = static_cast<int64_t>(turns < 0 ? turns - 0.5 : turns + 0.5);
  double rest = angle - static_cast<double>(nearest) * kQuarterHigh - static_cast<double>(nearest) * kQuarterLow;
  switch ((nearest + quarters) & 3) {
    case 0:
      return SinNearZero(rest);
    case 1:
      return CosNearZero(rest);
    case 2:
      return -SinNearZero(rest);
    default:
      return -CosNearZero(rest);
  }
}

constexpr double Sin(double angle) {
  return SinAfterQuarters(angle, 0);
}
constexpr double Cos(double angle) {
  return SinAfterQuarters(angle, 1);
}
constexpr float Sin(float angle) {
  return static_cast<float>(Sin(static_cast<double>(angle)));
}
constexpr float Cos(float angle) {
  return static_cast<float>(Cos(static_cast<double>(angle)));
}

}  // namespace FixedMath
