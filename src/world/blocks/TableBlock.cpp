#include "world/blocks/TableBlock.h"

#include "engine/Random.h"

TableBlock::TableBlock(const BlockRow& row) : Block(row.id, row.material), _row(row) {
  _shape = row.shape;
  _transparent = row.IsTransparent();
  _isCube = row.IsCube();
  _isObstacle = row.IsObstacle();
  _needsRandomTicks = row.needsRandomTicks;
  _needGenerateParticles = row.needGenerateParticles;
  SetName(row.name).SetLuminous(row.luminous).SetHardness(row.hardness).SetResistance(row.resistance / 3);
  if (!row.hasItem) SetDontAddToPalette();
}

int TableBlock::QuantityDropped() const {
  return Random::Int(_row.fewest, _row.most + 1);
}
