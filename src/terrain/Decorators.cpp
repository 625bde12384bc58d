#include "terrain/Decorators.h"

#include <algorithm>

#include "terrain/BiomeGenBase.h"

namespace {

constexpr int kTop = 128;  // the first height above the world

bool StandsOnTopBlock(const ChunkContent& content, int x, int y, int z) {
  return content.GetBlock(x, y - 1, z).Id() == BiomeGenBase::Get(content.Biome(x, z)).topBlock;
}

bool IsTreePlace(int x, int y, int z, int border) {
  return y >= 2 && y <= 107 && x >= border && x <= 15 - border && z >= border && z <= 15 - border;
}

// Whether only trees stand within 2 columns of a trunk, up to below a height above it.
bool SpaceAboveIsEmpty(const ChunkContent& content, int x, int y, int z, int height) {
  for (int nearX = x - 2; nearX <= x + 2; nearX++)
    for (int above = y + 1; above < y + height; above++)
      for (int nearZ = z - 2; nearZ <= z + 2; nearZ++) {
        const int id = content.GetBlock(nearX, above, nearZ).Id();
        if (id != BlockSet::AIR_ID && id != BlockSet::LEAVES_ID && id != BlockSet::WOOD_ID) return false;
      }
  return true;
}

void PutTreeBlock(ChunkContent& content, BlockSet::Id id, int x, int y, int z) {
  if (y < kTop) content.SetBlock(BlockData(id, 0, 1, 1), x, y, z);
}

void PutTrunk(ChunkContent& content, int x, int bottom, int top, int z) {
  for (int y = bottom; y <= top; y++) PutTreeBlock(content, BlockSet::WOOD_ID, x, y, z);
}

// The column sees the sky from above an opaque cell that was put into it, unless it reached higher before.
void RaiseHeight(ChunkContent& content, int x, int y, int z) {
  content.SetHeight(x, z, std::max(content.Height(x, z), std::min(y + 1, kTop)));
}

// Puts out the sky's light from one height up to below another.
void Shade(ChunkContent& content, int x, int from, int to, int z) {
  for (int y = from; y < to; y++) {
    BlockData cell = content.GetBlock(x, y, z);
    cell.SetSkyLight(0);
    content.SetBlock(cell, x, y, z);
  }
}

// A leaf, whatever was in its cell, and its shadow.
void PutLeaf(ChunkContent& content, int x, int y, int z) {
  PutTreeBlock(content, BlockSet::LEAVES_ID, x, y, z);
  Shade(content, x, content.Height(x, z), y, z);
  RaiseHeight(content, x, y, z);
}

// One layer of leaves, as far as it lies in the chunk.
void PutSquareOfLeaves(ChunkContent& content, int x, int y, int z, int radius) {
  for (int leafX = std::max(x - radius, 0); leafX <= std::min(x + radius, 15); leafX++)
    for (int leafZ = std::max(z - radius, 0); leafZ <= std::min(z + radius, 15); leafZ++)
      PutLeaf(content, leafX, y, leafZ);
}

void PutPlant(ChunkContent& content, BlockSet::Id id, int x, int y, int z) {
  if (y >= 2 && y < kTop && StandsOnTopBlock(content, x, y, z)) content.SetBlock(BlockData(id, 0, 15, 0), x, y, z);
}

}  // namespace

// A trunk under a long crown that is widest at two thirds of its height.
void Decorators::HighTree(ChunkContent& content, Randomizer& random, int x, int y, int z) {
  if (!IsTreePlace(x, y, z, 3) || !StandsOnTopBlock(content, x, y, z)) return;
  if (!SpaceAboveIsEmpty(content, x, y, z, 20)) return;

  const int length = random.Next(16, 22);
  PutTrunk(content, x, y, y + length - 1, z);
  PutTreeBlock(content, BlockSet::LEAVES_ID, x, y + length, z);
  RaiseHeight(content, x, y + length, z);

  int radius = 1, layers = 0;
  for (int layer = y + length - 1; layer > y + length / 3; layer--) {
    for (int leafX = x - radius; leafX <= x + radius; leafX++)
      for (int leafZ = z - radius; leafZ <= z + radius; leafZ++)
        if (content.GetBlock(leafX, layer, leafZ).IsAir()) PutLeaf(content, leafX, layer, leafZ);
    if (++layers % 3 == 0) radius += layer >= y + 2 * length / 3 ? 1 : -1;
  }
}

// A trunk that ends in the middle of a ball of leaves.
void Decorators::StandardTree(ChunkContent& content, Randomizer& random, int x, int y, int z) {
  if (!IsTreePlace(x, y, z, 4) || !StandsOnTopBlock(content, x, y, z)) return;
  if (!SpaceAboveIsEmpty(content, x, y, z, 8)) return;

  const int middle = y + random.Next(6, 11);
  PutTrunk(content, x, y, middle, z);
  RaiseHeight(content, x, middle, z);

  const int radius = random.Next(3, 5);
  for (int leafX = x - radius; leafX <= x + radius; leafX++) {
    for (int leafZ = z - radius; leafZ <= z + radius; leafZ++) {
      const int besideSquared = (leafX - x) * (leafX - x) + (leafZ - z) * (leafZ - z);
      int highest = 0;
      for (int leafY = middle - radius; leafY <= middle + radius; leafY++) {
        if (besideSquared + (leafY - middle) * (leafY - middle) > radius * radius) continue;
        if (!content.GetBlock(leafX, leafY, leafZ).IsAir()) continue;
        PutTreeBlock(content, BlockSet::LEAVES_ID, leafX, leafY, leafZ);
        highest = leafY;
      }
      Shade(content, leafX, content.Height(leafX, leafZ), highest, leafZ);
      if (highest > 0) RaiseHeight(content, leafX, highest, leafZ);
    }
  }
}

// A cone of leaves on a short trunk. It may take the place of whatever stands beside it.
void Decorators::FirTree(ChunkContent& content, Randomizer& random, int x, int y, int z) {
  if (!IsTreePlace(x, y, z, 4) || !StandsOnTopBlock(content, x, y, z)) return;

  const int lowest = y + random.Next(4, 7);
  PutTrunk(content, x, y, lowest, z);

  int radius = 0;
  for (int layer = lowest + random.Next(8, 10); layer >= lowest; layer--) {
    PutSquareOfLeaves(content, x, layer, z, radius);
    radius += layer % 2;
  }
}

// A flat crown on a long bare trunk.
void Decorators::SavannaTree(ChunkContent& content, Randomizer& random, int x, int y, int z) {
  if (!IsTreePlace(x, y, z, 4) || !StandsOnTopBlock(content, x, y, z)) return;

  const int crown = y + random.Next(8, 10);
  PutTrunk(content, x, y, crown, z);
  for (int layer = 0; layer < 3; layer++) PutSquareOfLeaves(content, x, crown + layer, z, 3 - layer);
}

void Decorators::Flower(ChunkContent& content, Randomizer&, int x, int y, int z) {
  PutPlant(content, BlockSet::FLOWER_ID, x, y, z);
}

void Decorators::Grass(ChunkContent& content, Randomizer&, int x, int y, int z) {
  PutPlant(content, BlockSet::GRASS_ID, x, y, z);
}

void Decorators::Cactus(ChunkContent& content, Randomizer& random, int x, int y, int z) {
  if (y < 2) return;
  const int length = random.Next(4);
  if (!StandsOnTopBlock(content, x, y, z)) return;
  for (int part = y; part < std::min(y + length, kTop); part++) {
    content.SetBlock(BlockData(BlockSet::CACTUS_ID, 0, 15, 0), x, part, z);
  }
}
