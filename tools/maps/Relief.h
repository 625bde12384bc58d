// The heights of a map's land before it is made of blocks. Points as in Site.h.
#pragma once

#include <array>

#include "Site.h"

class Relief {
 public:
  void Roughen(float height, float width);
  void AddHill(Vector2 middle, float radius, float height);
  void Level(Vector2 from, Vector2 to, float y);

  int HeightAt(int x, int z) const;  // y of the top block; beyond the map, that of its edge

 private:
  template <typename Change>
  void ChangeAll(Change change);

  static constexpr int kSide = 2 * Site::kHalf;
  std::array<std::array<float, kSide>, kSide> _heights{};
};
