// Rounding to decimal digits in a given direction. A negative precision rounds to tens, hundreds and so on.
#pragma once

#include <cmath>

namespace EnhancedMath {

inline double RoundUp(double value, int precision) {
  return std::ceil(value * std::pow(10, precision)) * std::pow(10, -precision);
}
inline double RoundDown(double value, int precision) {
  return std::floor(value * std::pow(10, precision)) * std::pow(10, -precision);
}

}  // namespace EnhancedMath
