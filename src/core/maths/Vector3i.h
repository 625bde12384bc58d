// A block of the map, or an offset between blocks.
//
//   Vector3i block = Vector3i::Scene2MapPosition(point);      // the block that holds a point of the scene
//   Vector3i above = block + CardinalDirections::Top;
//   Vector3 centre = Vector3i::Map2ScenePosition(block);
//
// The map's x runs against the scene's; only these two conversions turn it round. Block (x, y, z) is the unit cube
// round the scene point (-x, y, z).
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <string>

#include "core/maths/Directions.h"
#include "core/maths/MathUtils.h"
#include "core/maths/Vector2i.h"
#include "engine/Errors.h"
#include "engine/Maths.h"

struct Vector3i {
  int32_t x = 0, y = 0, z = 0;

  constexpr Vector3i() = default;
  constexpr Vector3i(int32_t x, int32_t y, int32_t z) : x(x), y(y), z(z) {}
  constexpr Vector3i(int32_t x, int32_t z) : x(x), z(z) {}
  constexpr explicit Vector3i(Vector2i column) : x(column.X), z(column.Z) {}
  // Cuts towards zero, without turning x round.
  constexpr explicit Vector3i(Vector3 point)
      : x(static_cast<int32_t>(point.x)), y(static_cast<int32_t>(point.y)), z(static_cast<int32_t>(point.z)) {}
  constexpr Vector3i(CardinalDirections direction);  // None is Zero
  constexpr Vector3i(CubeFace face);

  static const Vector3i Zero, One;
  static const Vector3i Forward, Back, Up, Down;
  static const Vector3i Left, Right;  // +x and -x, other than those of Vector2i

  static const std::array<Vector3i, 6> Directions;          // by CardinalDirections and by CubeFace
  static const std::array<Vector3i, 8> DiagonalDirections;  // below, then above

  constexpr void Set(int32_t newX, int32_t newY, int32_t newZ) { *this = {newX, newY, newZ}; }

  // x, y and z by 0, 1 and 2; any other index is an IndexOutOfRangeError.
  constexpr int32_t operator[](int index) const { return const_cast<Vector3i&>(*this)[index]; }
  constexpr int32_t& operator[](int index) {
    switch (index) {
      case 0:
        return x;
      case 1:
        return y;
      case 2:
        return z;
      default:
        throw IndexOutOfRangeError("Vector3i component index out of range");
    }
  }

  constexpr bool operator==(const Vector3i&) const = default;
  constexpr Vector3i operator+(Vector3i other) const { return {x + other.x, y + other.y, z + other.z}; }
  constexpr Vector3i operator-(Vector3i other) const { return {x - other.x, y - other.y, z - other.z}; }
  constexpr Vector3i operator*(int32_t factor) const { return {x * factor, y * factor, z * factor}; }
  constexpr Vector3i& operator+=(Vector3i other) { return *this = *this + other; }
  constexpr Vector3i& operator-=(Vector3i other) { return *this = *this - other; }

  constexpr int32_t DistanceSquared(Vector3i other) const {
    Vector3i way = other - *this;
    return way.x * way.x + way.y * way.y + way.z * way.z;
  }
  static constexpr int32_t DistanceSquared(Vector3i a, Vector3i b) { return a.DistanceSquared(b); }
  static int32_t ManhattanDistance(Vector3i a, Vector3i b) {
    return std::abs(b.x - a.x) + std::abs(b.y - a.y) + std::abs(b.z - a.z);
  }
  static int32_t MaxiDistance(Vector3i a, Vector3i b) {
    return std::max({std::abs(b.x - a.x), std::abs(b.y - a.y), std::abs(b.z - a.z)});
  }

  constexpr Vector3i InvertXCoord() const { return {-x, y, z}; }
  constexpr Vector3i InvertX() { return *this = InvertXCoord(); }

  // Turns a unit vector by a multiple of 90 degrees: Forward, Right, Back, Left, Forward. Vertical ones stay. Other
  // angles are an ArgumentError, other vectors an InvalidOperationError.
  constexpr Vector3i RotateAroundYAxis(int angle) const;

  static constexpr int32_t RoundToInt(float value) { return MathUtils::RoundToInt(value); }
  static constexpr Vector3i Scene2MapPosition(Vector3 point) {
    return {-RoundToInt(point.x), RoundToInt(point.y), RoundToInt(point.z)};
  }
  static constexpr Vector3 Map2ScenePosition(Vector3i block) { return Vector3(-block.x, block.y, block.z); }

  constexpr explicit operator Vector3() const { return Vector3(x, y, z); }
  constexpr explicit operator Vector2i() const { return {x, z}; }

  constexpr int32_t GetHashCode() const {
    return static_cast<int32_t>(static_cast<uint32_t>(x) << 4 ^ static_cast<uint32_t>(y) << 2) ^ z;
  }
  std::string ToString() const {
    return "Vector3i(" + std::to_string(x) + ", " + std::to_string(y) + ", " + std::to_string(z) + ")";
  }
};

inline constexpr Vector3i Vector3i::Zero{0, 0, 0};
inline constexpr Vector3i Vector3i::One{1, 1, 1};
inline constexpr Vector3i Vector3i::Forward{0, 0, 1};
inline constexpr Vector3i Vector3i::Back{0, 0, -1};
inline constexpr Vector3i Vector3i::Up{0, 1, 0};
inline constexpr Vector3i Vector3i::Down{0, -1, 0};
inline constexpr Vector3i Vector3i::Left{1, 0, 0};
inline constexpr Vector3i Vector3i::Right{-1, 0, 0};
inline constexpr std::array<Vector3i, 6> Vector3i::Directions{Forward, Back, Right, Left, Up, Down};
inline constexpr std::array<Vector3i, 8> Vector3i::DiagonalDirections{
    Forward + Left + Down, Forward + Right + Down, Back + Left + Down, Back + Right + Down,
    Forward + Left + Up,   Forward + Right + Up,   Back + Left + Up,   Back + Right + Up};

constexpr Vector3i::Vector3i(CardinalDirections direction)
    : Vector3i(direction == CardinalDirections::None ? Zero : Directions[static_cast<size_t>(direction)]) {}
constexpr Vector3i::Vector3i(CubeFace face) : Vector3i(Directions[static_cast<size_t>(face)]) {}

constexpr Vector3i Vector3i::RotateAroundYAxis(int angle) const {
  if (angle == 0 || *this == Up || *this == Down) return *this;
  if (angle % 90 != 0) throw ArgumentError("angle", "use only values multiple of 90");
  int quarterTurns = (angle / 90 % 4 + 4) % 4;
  if (quarterTurns == 0) return *this;
  if (*this != Forward && *this != Right && *this != Back && *this != Left)
    throw InvalidOperationError("use only for 'unit vectors'");
  Vector3i turned = *this;
  for (; quarterTurns > 0; --quarterTurns) turned = {-turned.z, 0, turned.x};
  return turned;
}

template <>
struct std::hash<Vector3i> {
  size_t operator()(Vector3i block) const noexcept {
    return std::hash<Vector2i>()({block.x, block.z}) * 31 + static_cast<uint32_t>(block.y);
  }
};
