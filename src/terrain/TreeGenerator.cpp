/*
 * Finds the highest filled cell of a column, spreads leaves around a point 6 above it, then sets
 * the trunk through them.
 */
#include "terrain/TreeGenerator.h"

#include <vector>

#include "world/blocks/BlockIds.h"

void TreeGenerator::Generate(int x, int z) {
  const int bottom = GetMaxY(x, z);

  // Leaves spread from their middle through empty cells, 6 steps far.
  const BlockData leaf(BlockSet::LEAVES_ID, 0, 1, 1);
  std::vector<Vector3i> reached = {{x, bottom + 6, z}};
  for (int step = 0; step <= 6; step++) {
    std::vector<Vector3i> next;
    for (Vector3i cell : reached) {
      // Cells are reached from several sides; those that are already leaves stop here and do not
      // spread twice.
      if (!_map.GetBlockData(cell).IsEmpty()) continue;
      _map.SetBlock(leaf, cell);
      for (Vector3i direction : Vector3i::Directions) next.push_back(cell + direction);
    }
    reached = std::move(next);
  }

  const BlockData trunk(BlockSet::WOOD_ID, 0, 1, 1);
  // Set after the leaves: a trunk already in their middle cell would stop them at the first step.
  // It replaces the highest block too, 8 cells in all.
  for (int y = bottom; y <= bottom + 7; y++) _map.SetBlock(trunk, {x, y, z});
}

int TreeGenerator::GetMaxY(int x, int z) const {
  int y = Map::MaxBlockY - 1;
  while (y > 0 && _map.GetBlockData(x, y, z).IsEmpty()) y--;
  return y;
}
