#include "terrain/WorldGenMinable.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

// The cells along an axis whose middles lie nearer to a point than the square root of a number. Nothing here lies below
// 0, so cutting a number off is rounding it down.
struct Range {
  int first, end;

  Range(float point, float squaredReach) {
    const float reach = std::sqrt(std::max(squaredReach, 0.0f));
    first = static_cast<int>(point - reach + 0.5f);
    end = static_cast<int>(point + reach + 0.5f);
  }
};

float SquaredWay(int cell, float point) {
  const float way = static_cast<float>(cell) + 0.5f - point;
  return way * way;
}

}  // namespace

void WorldGenMinable::Decorate(ChunkContent& content, Randomizer& random, int x, int y, int z) const {
  const float size = static_cast<float>(_numberOfBlocks);

  // From one end to the other; heights count from a cell below all of it.
  const int lowest = y - 8;
  const float angle = static_cast<float>(random.NextDouble()) * kPi;
  const float reachX = FixedMath::Sin(angle) * size * 0.125f, reachZ = FixedMath::Cos(angle) * size * 0.125f;
  const float beginX = static_cast<float>(x + 8) + reachX, endX = static_cast<float>(x + 8) - reachX;
  const float beginZ = static_cast<float>(z + 8) + reachZ, endZ = static_cast<float>(z + 8) - reachZ;
  const float beginY = static_cast<float>(y + random.Next(3) - 2 - lowest);
  const float endY = static_cast<float>(y + random.Next(3) - 2 - lowest);

  // Balls overlap a lot, so their cells are gathered first: a bit for each height, column by column.
  std::array<uint32_t, 256> columns{};
  for (int i = 0; i <= _numberOfBlocks; i++) {
    const float part = static_cast<float>(i) / size;
    const float middleX = beginX + (endX - beginX) * part;
    const float middleY = beginY + (endY - beginY) * part;
    const float middleZ = beginZ + (endZ - beginZ) * part;
    const float radius = (static_cast<float>(random.NextDouble()) * size * 0.0625f * _swelling[i] + 1) * 0.5f;
    const Range ballX(middleX, radius * radius);
    for (int cellX = ballX.first; cellX < ballX.end; cellX++) {
      const float slice = radius * radius - SquaredWay(cellX, middleX);
      const Range ballZ(middleZ, slice);
      for (int cellZ = ballZ.first; cellZ < ballZ.end; cellZ++) {
        const Range ballY(middleY, slice - SquaredWay(cellZ, middleZ));
        columns[(cellX & 15) << 4 | (cellZ & 15)] |= (1u << ballY.end) - (1u << ballY.first);
      }
    }
  }

  const BlockData mineral(_minableBlockId, 0, 1, 1);
  for (int column = 0; column < 256; column++) {
    for (uint32_t heights = columns[column]; heights != 0; heights &= heights - 1) {
      const int height = lowest + std::countr_zero(heights);
      if (height < 1 || height >= content.Height(column >> 4, column & 15) - 1) continue;
      const int index = ChunkContent::IndexOf(column >> 4, height, column & 15);
      const BlockData cell = content.GetBlock(index);
      if (!cell.IsAir() && !cell.IsUndestroyable()) content.SetBlock(mineral, index);
    }
  }
}
