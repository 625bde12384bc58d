/*
 * Copies a row's traits into the fields of Block; drops and tiles are still read from the row,
 * held by reference.
 */
#include "world/blocks/TableBlock.h"

#include "engine/Random.h"
#include "world/Map.h"

TableBlock::TableBlock(const BlockRow& row) : Block(row.id, row.material), _row(row) {
  _shape = row.shape;
  _transparent = row.IsTransparent();
  _isCube = row.IsCube();
  _isObstacle = row.IsObstacle();
  _needsRandomTicks = row.needsRandomTicks;
  _needGenerateParticles = row.needGenerateParticles;
  _dontAddToPalette = !row.hasItem;
  _luminous = row.luminous;
  _name = row.name;
  _blockHardness = row.hardness;
  _blockResistance = row.resistance;
}

int TableBlock::QuantityDropped() const {
  // The + 1 makes the greatest number one of the possible draws.
  return Random::Int(_row.fewest, _row.most + 1);
}

void TableBlock::FallWithout(Map& map, Vector3i position, Vector3i support) const {
  // The support is an offset from the position, such as Vector3i::Down, not a cell of the map.
  if (map.GetBlock(position + support)) return;
  HarvestBlock(map, position);
  BreakBlock(map, position);
}
