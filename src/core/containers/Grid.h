// A window of cells over the map that moves with the player: a moved window still holds the items whose columns stay
// inside, at their columns, and forgets the others.
//
//   Grid<std::shared_ptr<Chunk>> chunks({-5, -5}, {5, 5});
//   chunks.Set(chunk, {2, 3});
//   chunks.Resize(Bounds2i({-4, -5}, {6, 5}));     // one to +X; chunks.Get({2, 3}) is still there
//
// Items are what reads as none when made without a value, such as pointers. Not safe to use from several threads.
#pragma once

#include <cstddef>
#include <utility>
#include <vector>

#include "core/maths/Bounds2i.h"
#include "core/maths/Vector2i.h"
#include "engine/Errors.h"

template <typename Item>
class Grid {
 public:
  Grid(Vector2i min, Vector2i max) : _bounds(min, max), _cells(CellCount(_bounds)) {}

  const Bounds2i& Bounds() const { return _bounds; }
  int32_t MinX() const { return _bounds.Min.X; }
  int32_t MinZ() const { return _bounds.Min.Z; }
  int32_t MaxX() const { return _bounds.Max.X; }
  int32_t MaxZ() const { return _bounds.Max.Z; }

  bool IsCorrectIndex(Vector2i column) const { return _bounds.Contains(column); }
  bool IsCorrectIndex(int32_t x, int32_t z) const { return IsCorrectIndex(Vector2i(x, z)); }

  // A column outside the window is an IndexOutOfRangeError.
  const Item& Get(Vector2i column) const { return _cells[IndexOf(column)]; }
  const Item& Get(int32_t x, int32_t z) const { return Get(Vector2i(x, z)); }
  void Set(Item item, Vector2i column) { _cells[IndexOf(column)] = std::move(item); }
  void Set(Item item, int32_t x, int32_t z) { Set(std::move(item), Vector2i(x, z)); }

  // All cells, also those without an item: row by row with rising Z, each with rising X.
  std::vector<Item>& GridArray() { return _cells; }
  auto begin() { return _cells.begin(); }
  auto end() { return _cells.end(); }
  auto begin() const { return _cells.begin(); }
  auto end() const { return _cells.end(); }

  void Clear() {
    for (Item& cell : _cells) cell = Item();
  }

  // Moves the window. Another size is a NotSupportedError.
  void Resize(const Bounds2i& newBounds) {
    if (newBounds.Size() != _bounds.Size()) throw NotSupportedError("Free change of grid size unsupported for now");
    Vector2i shift = newBounds.Min - _bounds.Min;
    ForEachInSafeOrder(shift, [&](Vector2i local) {
      Vector2i column = newBounds.Min + local;
      Item& cell = _cells[IndexOf(_bounds.Min + local)];
      cell = _bounds.Contains(column) ? std::move(_cells[IndexOf(column)]) : Item();
    });
    _bounds = newBounds;
  }

  // The cells, counted from the window's first, in an order in which each can take over the one that lies the shift
  // away, before that one changes.
  void SafeGetVector2IList(Vector2i shift, std::vector<Vector2i>& list) const {
    list.clear();
    ForEachInSafeOrder(shift, [&](Vector2i local) { list.push_back(local); });
  }

 private:
  static size_t CellCount(const Bounds2i& bounds) {
    return static_cast<size_t>(bounds.Size().X) * static_cast<size_t>(bounds.Size().Z);
  }

  size_t IndexOf(Vector2i column) const {
    if (!_bounds.Contains(column)) throw IndexOutOfRangeError("Outside the grid: " + column.ToString());
    Vector2i local = column - _bounds.Min;
    return static_cast<size_t>(local.Z) * static_cast<size_t>(_bounds.Size().X) + static_cast<size_t>(local.X);
  }

  template <typename Action>
  void ForEachInSafeOrder(Vector2i shift, Action action) const {
    Vector2i last = _bounds.Size() - Vector2i::One;
    for (int32_t i = 0; i <= last.X; ++i)
      for (int32_t j = 0; j <= last.Z; ++j)
        action(Vector2i(shift.X < 0 ? last.X - i : i, shift.Z < 0 ? last.Z - j : j));
  }

  Bounds2i _bounds;
  std::vector<Item> _cells;
};
