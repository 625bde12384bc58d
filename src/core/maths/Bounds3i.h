// A box of blocks, both corners included.
//
//   for (Vector3i block : Bounds3i(center, 2)) ...     // x by x, then y, then z
#pragma once

#include <iterator>
#include <string>
#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/Errors.h"
#include "engine/Maths.h"

class Bounds3i {
 public:
  // An ArgumentError unless the max is at least the min on each axis; so are the changes below that break this.
  constexpr Bounds3i(Vector3i min, Vector3i max) : _min(min), _max(max) { Check(); }
  constexpr Bounds3i(Vector3i center, int32_t extends)
      : Bounds3i(center - Vector3i::One * extends, center + Vector3i::One * extends) {}

  constexpr Vector3i Min() const { return _min; }
  constexpr Vector3i Max() const { return _max; }
  // To move a box, set first the corner towards which it moves.
  constexpr void SetMin(Vector3i min) { *this = Bounds3i(min, _max); }
  constexpr void SetMax(Vector3i max) { *this = Bounds3i(_min, max); }

  constexpr bool operator==(const Bounds3i&) const = default;
  constexpr Bounds3i operator+(Vector3i way) const { return {_min + way, _max + way}; }
  constexpr Bounds3i operator-(Vector3i way) const { return {_min - way, _max - way}; }

  constexpr bool Contains(Vector3i block) const {
    return _min.x <= block.x && block.x <= _max.x && _min.y <= block.y && block.y <= _max.y && _min.z <= block.z &&
           block.z <= _max.z;
  }

  // Each fills the list anew: with all blocks, or with those that the other does not hold.
  void GetVectorsIntoList(std::vector<Vector3i>& list) const { list.assign(begin(), end()); }
  void Substract(const Bounds3i& other, std::vector<Vector3i>& list) const {
    list.clear();
    for (Vector3i block : *this)
      if (!other.Contains(block)) list.push_back(block);
  }

  // The room in the scene that the blocks fill.
  static Box MapToSceneBounds(const Bounds3i& blocks) {
    return {Vector3(-blocks._max.x - 0.5f, blocks._min.y - 0.5f, blocks._min.z - 0.5f),
            Vector3(-blocks._min.x + 0.5f, blocks._max.y + 0.5f, blocks._max.z + 0.5f)};
  }
  // The blocks that hold the corners, and those between. A corner right between two blocks counts to the one with the
  // larger scene coordinates.
  static Bounds3i SceneToMapBounds(const Box& box) {
    Vector3i low = Vector3i::Scene2MapPosition(box.min), high = Vector3i::Scene2MapPosition(box.max);
    return {{high.x, low.y, low.z}, {low.x, high.y, high.z}};
  }

  constexpr int32_t GetHashCode() const {
    return _min.GetHashCode() ^ static_cast<int32_t>(static_cast<uint32_t>(_max.GetHashCode()) << 2);
  }
  std::string ToString() const { return "Bounds3i(min = " + _min.ToString() + ", max = " + _max.ToString() + ")"; }

  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Vector3i;
    using difference_type = std::ptrdiff_t;
    using pointer = const Vector3i*;
    using reference = const Vector3i&;

    constexpr Iterator() = default;
    constexpr Iterator(Vector3i min, Vector3i max, Vector3i block) : _min(min), _max(max), _block(block) {}

    constexpr const Vector3i& operator*() const { return _block; }
    constexpr bool operator==(const Iterator& other) const { return _block == other._block; }
    constexpr Iterator& operator++() {
      if (++_block.z <= _max.z) return *this;
      _block.z = _min.z;
      if (++_block.y <= _max.y) return *this;
      _block.y = _min.y;
      ++_block.x;
      return *this;
    }
    constexpr Iterator operator++(int) {
      Iterator before = *this;
      ++*this;
      return before;
    }

   private:
    Vector3i _min, _max, _block;
  };
  constexpr Iterator begin() const { return {_min, _max, _min}; }
  constexpr Iterator end() const { return {_min, _max, {_max.x + 1, _min.y, _min.z}}; }

 private:
  constexpr void Check() const {
    if (_max.x < _min.x || _max.y < _min.y || _max.z < _min.z)
      throw ArgumentError("min", "Min " + _min.ToString() + " greater then Max " + _max.ToString());
  }

  Vector3i _min, _max;
};
