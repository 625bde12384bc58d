// A rectangle of columns, both corners included. There is none without columns: Empty holds (0, 0).
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "core/maths/Vector2i.h"
#include "engine/Errors.h"

struct Bounds2i {
  Vector2i Min, Max;

  // An ArgumentError unless the max is at least the min on both axes.
  constexpr Bounds2i(Vector2i min, Vector2i max) : Min(min), Max(max) {
    if (max.X < min.X || max.Z < min.Z)
      throw ArgumentError("min", "Min point " + min.ToString() + " greater then Max " + max.ToString() + " ");
  }
  constexpr Bounds2i(Vector2i center, int32_t extends)
      : Bounds2i(center - Vector2i(extends, extends), center + Vector2i(extends, extends)) {}
  constexpr Bounds2i(Vector2i min, int32_t xSize, int32_t zSize)
      : Bounds2i(min, min + Vector2i(xSize - 1, zSize - 1)) {}

  static const Bounds2i Empty, Infinite;

  constexpr bool operator==(const Bounds2i&) const = default;
  constexpr Vector2i Size() const { return Max - Min + Vector2i(1, 1); }
  constexpr bool Contains(Vector2i column) const {
    return Min.X <= column.X && column.X <= Max.X && Min.Z <= column.Z && column.Z <= Max.Z;
  }

  // The columns of both, or Empty when they share none.
  constexpr Bounds2i Intersect(const Bounds2i& other) const {
    Vector2i min(std::max(Min.X, other.Min.X), std::max(Min.Z, other.Min.Z));
    Vector2i max(std::min(Max.X, other.Max.X), std::min(Max.Z, other.Max.Z));
    return min.X <= max.X && min.Z <= max.Z ? Bounds2i(min, max) : Bounds2i({}, {});
  }

  // Each fills the list anew: with all columns, or with those that the other does not hold; X by X, then Z by Z.
  void GetVectorsIntoList(std::vector<Vector2i>& list) const {
    Collect(list, [](Vector2i) { return true; });
  }
  void Substract(const Bounds2i& other, std::vector<Vector2i>& list) const {
    Collect(list, [&](Vector2i column) { return !other.Contains(column); });
  }

  constexpr int32_t GetHashCode() const {
    return Min.GetHashCode() ^ static_cast<int32_t>(static_cast<uint32_t>(Max.GetHashCode()) << 2);
  }
  std::string ToString() const { return "Bounds2i(min = " + Min.ToString() + ", max = " + Max.ToString() + ")"; }

 private:
  template <typename Condition>
  void Collect(std::vector<Vector2i>& list, Condition belongs) const {
    list.clear();
    for (int32_t x = Min.X; x <= Max.X; ++x)
      for (int32_t z = Min.Z; z <= Max.Z; ++z)
        if (Vector2i column(x, z); belongs(column)) list.push_back(column);
  }
};

inline constexpr Bounds2i Bounds2i::Empty{Vector2i(0, 0), Vector2i(0, 0)};
inline constexpr Bounds2i Bounds2i::Infinite{Vector2i(-1000, -1000), Vector2i(1000, 1000)};
