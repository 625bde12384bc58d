// A column of the map: of blocks, of chunks or of regions.
//
// The map's x runs against the scene's; only Scene2MapPosition and Map2ScenePosition turn it round.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <string>

#include "core/maths/Directions.h"
#include "core/maths/MathUtils.h"
#include "engine/Maths.h"

struct Vector2i {
  int32_t X = 0, Z = 0;

  constexpr Vector2i() = default;
  constexpr Vector2i(int32_t x, int32_t z) : X(x), Z(z) {}
  // Cuts towards zero, without turning x round.
  constexpr explicit Vector2i(Vector2 point) : X(static_cast<int32_t>(point.x)), Z(static_cast<int32_t>(point.y)) {}

  static const Vector2i Zero, One;
  static const Vector2i Forward, Back;
  static const Vector2i Left, Right;  // -X and +X, other than those of Vector3i

  static const std::array<Vector2i, 4> Directions;          // Forward, Back, Right, Left
  static const std::array<Vector2i, 4> DiagonalDirections;  // Forward and Back, each with Left and Right

  constexpr void Set(int32_t x, int32_t z) { *this = {x, z}; }

  constexpr bool operator==(const Vector2i&) const = default;
  constexpr Vector2i operator+(Vector2i other) const { return {X + other.X, Z + other.Z}; }
  constexpr Vector2i operator-(Vector2i other) const { return {X - other.X, Z - other.Z}; }
  constexpr Vector2i operator*(int32_t factor) const { return {X * factor, Z * factor}; }
  constexpr Vector2i operator/(int32_t divisor) const { return {X / divisor, Z / divisor}; }  // towards zero
  constexpr Vector2i& operator+=(Vector2i other) { return *this = *this + other; }
  constexpr Vector2i& operator-=(Vector2i other) { return *this = *this - other; }

  constexpr int32_t DistanceSquared(Vector2i other) const {
    Vector2i way = other - *this;
    return way.X * way.X + way.Z * way.Z;
  }
  static constexpr int32_t DistanceSquared(Vector2i a, Vector2i b) { return a.DistanceSquared(b); }
  static int32_t RoughDistance(Vector2i a, Vector2i b) { return std::max(std::abs(b.X - a.X), std::abs(b.Z - a.Z)); }
  static int32_t LightDistance(Vector2i a, Vector2i b) { return std::abs(b.X - a.X) + std::abs(b.Z - a.Z); }

  // Turns this vector itself.
  constexpr Vector2i InvertXCoord() { return *this = {-X, Z}; }

  static constexpr Vector2i Scene2MapPosition(Vector2 point) {
    return {-MathUtils::RoundToInt(point.x), MathUtils::RoundToInt(point.y)};
  }
  static constexpr Vector2 Map2ScenePosition(Vector2i column) { return Vector2(-column.X, column.Z); }

  constexpr explicit operator Vector2() const { return Vector2(X, Z); }

  // Where the column lies, seen from zero; between two directions it is north or south.
  explicit operator CardinalDirections() const {
    if (*this == Vector2i()) return CardinalDirections::None;
    if (std::abs(Z) < std::abs(X)) return X >= 0 ? CardinalDirections::West : CardinalDirections::East;
    return Z < 0 ? CardinalDirections::South : CardinalDirections::North;
  }

  constexpr int32_t GetHashCode() const { return X ^ static_cast<int32_t>(static_cast<uint32_t>(Z) << 2); }
  std::string ToString() const { return "Vector2i(" + std::to_string(X) + ", " + std::to_string(Z) + ")"; }
};

inline constexpr Vector2i Vector2i::Zero{0, 0};
inline constexpr Vector2i Vector2i::One{1, 1};
inline constexpr Vector2i Vector2i::Forward{0, 1};
inline constexpr Vector2i Vector2i::Back{0, -1};
inline constexpr Vector2i Vector2i::Left{-1, 0};
inline constexpr Vector2i Vector2i::Right{1, 0};
inline constexpr std::array<Vector2i, 4> Vector2i::Directions{Forward, Back, Right, Left};
inline constexpr std::array<Vector2i, 4> Vector2i::DiagonalDirections{Forward + Left, Forward + Right, Back + Left,
                                                                      Back + Right};

template <>
struct std::hash<Vector2i> {
  size_t operator()(Vector2i column) const noexcept {
    uint64_t both = static_cast<uint64_t>(static_cast<uint32_t>(column.X)) << 32 | static_cast<uint32_t>(column.Z);
    both *= 0x9E3779B97F4A7C15;
    return static_cast<size_t>(both ^ both >> 32);
  }
};
