// Veins of one mineral. A vein is a row of balls that swell towards its middle; what reaches out of the chunk comes in
// again on the other side. It takes the place of solid blocks only, and never of bedrock or of a column's top block.
//
//   static constexpr WorldGenMinable coal(BlockSet::COAL_ORE_ID, 16);
//   coal.Decorate(content, random, x, y, z);
#pragma once

#include <array>

#include "core/maths/FixedMath.h"
#include "core/maths/Randomizer.h"
#include "world/ChunkContent.h"
#include "world/blocks/BlockIds.h"

class WorldGenMinable {
 public:
  static constexpr int kMaxBlocks = 32;

  constexpr WorldGenMinable(BlockSet::Id minableBlockId, int numberOfBlocks)
      : _minableBlockId(minableBlockId), _numberOfBlocks(numberOfBlocks) {
    for (int i = 0; i <= numberOfBlocks; i++) {
      _swelling[i] = FixedMath::Sin(static_cast<float>(i) * kPi / static_cast<float>(numberOfBlocks)) + 1;
    }
  }

  // x and z are those in the chunk; the middle of the vein lies half a chunk further.
  void Decorate(ChunkContent& content, Randomizer& random, int x, int y, int z) const;

 private:
  static constexpr float kPi = 3.1415927f;

  BlockSet::Id _minableBlockId;
  int _numberOfBlocks;
  std::array<float, kMaxBlocks + 1> _swelling{};  // of each ball
};
