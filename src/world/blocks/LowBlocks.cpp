/*
 * Gives slabs their variants, light and faces, and lets snow lie only on firm ground. The metadata
 * of a slab picks a row of one table, which supplies both its name and the block whose faces it
 * borrows. A single slab leaves half its cell open, so it stores light of its own when added, and
 * its top face is later lit from there.
 */
#include "world/blocks/LowBlocks.h"

#include <algorithm>
#include <array>

#include "core/text/LanguageWrapper.h"
#include "world/Map.h"
#include "world/items/ItemStack.h"

using namespace BlockSet;

namespace {

struct Variant {
  uint8_t look;  // the block whose faces it shows
  const char* name;
};
// The index is the metadata of placed slabs and the durability of slab items, so a new order would
// change what existing ones look like.
constexpr std::array<Variant, 7> kVariants{{
    {SLAB_ID, "BlockSet_STONE"},
    {SAND_STONE_ID, "BlockSet_SANDSTONE"},
    {WOODEN_PLANKS_ID, "BlockSet_WOODEN_PLANKS"},
    {COBBLE_ID, "BlockSet_COBBLESTONE"},
    {BRICK_BLOCK_ID, "BlockSet_BRICKS"},
    {STONE_BRICK_ID, "BlockSet_STONE_BRICK"},
    {NETHER_BRICK_ID, "BlockSet_NETHER_BRICK"},
}};

bool IsVariant(int metadata) {
  return metadata >= 0 && metadata < static_cast<int>(kVariants.size());
}

}  // namespace

SlabBlock::SlabBlock(const BlockRow& row) : TableBlock(row) {
  if (!IsDoubleSlab()) _iconLocalYScale = 0.5f;
}

// Metadata outside the table gets the name of the first variant.
const char* SlabBlock::GetFullSlabName(int metadata) {
  return kVariants[IsVariant(metadata) ? static_cast<size_t>(metadata) : 0].name;
}

std::string SlabBlock::GetFullDisplaySlabName(int metadata) {
  return LanguageWrapper::Get(GetFullSlabName(metadata));
}

std::vector<ItemStack> SlabBlock::GetSubBlocks() const {
  std::vector<ItemStack> variants;
  if (IsDoubleSlab()) return variants;
  for (size_t i = 0; i < kVariants.size(); ++i) variants.emplace_back(Id(), uint8_t{1}, static_cast<int16_t>(i));
  return variants;
}

// Takes the brightest see-through neighbour without any loss, and at least 1: sky light of 15 and
// 12 beside it gives 15.
void SlabBlock::OnBlockAdded(Map& map, Vector3i position) const {
  int skyLight = 1, blockLight = 1;
  for (BlockData neighbour : map.GetNeighbours(position).cells) {
    if (neighbour.IsStub() || !neighbour.IsTransparent()) continue;
    skyLight = std::max(skyLight, neighbour.SkyLight());
    blockLight = std::max(blockLight, neighbour.BlockLight());
  }
  ChunkContent* content = map.GetChunk(Chunk::ToChunkPosition(position))->Content();
  if (!content) return;
  BlockData cell = map.GetBlockData(position);
  // The mask gives the place within the chunk for negative coordinates as well: -1 becomes 15.
  int index = ChunkContent::IndexOf(position.x & 15, position.y, position.z & 15);
  content->SetSkyLight(skyLight, cell, index);
  content->SetBlockLight(blockLight, cell, index);
}

uint8_t SlabBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace> onlyFace) const {
  if (IsDoubleSlab()) return Block::GetVisibleFaces(cell, around, onlyFace);
  return MaskOfFaces(onlyFace, [&](CubeFace face) {
    BlockData neighbour = around[face];
    if (neighbour.IsStub()) return false;
    // The top lies in the middle of the cell, so a block above cannot cover it.
    if (face == CubeFace::Top || IsSeenPast(cell, neighbour)) return true;
    // A single slab underneath leaves a gap below this one.
    return face == CubeFace::Bottom && neighbour.Id() == SLAB_ID;
  });
}

// Variant 0 has the faces of its own row, unknown metadata shows the top on every side, and the
// rest ask the block they look like, always with metadata 0.
Rectangle SlabBlock::GetFace(CubeFace face, CardinalDirections direction, int metadata) const {
  if (metadata == 0) return Block::GetFace(face, direction, metadata);
  if (!IsVariant(metadata)) return Block::GetFace(CubeFace::Top, direction, metadata);
  return Get(kVariants[static_cast<size_t>(metadata)].look).GetFace(face, CardinalDirections::North, 0);
}

Vector3i SlabBlock::GetAlphaCoords(CubeFace face) const {
  bool isLitFromOwnCell = face == CubeFace::Top && !IsDoubleSlab();
  return isLitFromOwnCell ? Vector3i::Zero : Block::GetAlphaCoords(face);
}

// ---- Snow ----

bool SnowPlateBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                                 CardinalDirections facing) const {
  // The new cell is the one beside the hit face, and the floor is the cell below that.
  const Block* floor = map.GetBlock(hitPosition + Vector3i(side) + Vector3i::Down);
  return floor && floor->IsCube() && !floor->Transparent() && floor->Id() != SLAB_ID &&
         Block::CanBePlaced(map, side, hitPosition, facing);
}

void SnowPlateBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  // Only a missing floor breaks the snow; one that changes into another block keeps it.
  if (!map.GetBlock(position + Vector3i::Down)) BreakBlock(map, position);
}

uint8_t SnowPlateBlock::GetVisibleFaces(BlockData cell, const Neighbours& around,
                                        std::optional<CubeFace> onlyFace) const {
  // The top lies low in the cell, so it is seen whatever stands above.
  return Block::GetVisibleFaces(cell, around, onlyFace) | Bit(CubeFace::Top);
}
