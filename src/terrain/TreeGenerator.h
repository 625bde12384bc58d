// Grows a tree in the loaded world, on whatever is highest in a column. Nothing in the game plants one yet.
//
//   TreeGenerator(map).Generate(x, z);
//
// Cells and counts only: light, heights and meshes are left to the caller.
#pragma once

#include "world/Map.h"

class TreeGenerator {
 public:
  explicit TreeGenerator(Map& map) : _map(map) {}
  void Generate(int x, int z);

 private:
  int GetMaxY(int x, int z) const;  // 0 for an empty column

  Map& _map;
};
