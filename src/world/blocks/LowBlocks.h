// Blocks that fill only the lower part of their cell: slabs and the snow that covers the ground.
#pragma once

#include <string>

#include "world/blocks/BlockIds.h"
#include "world/blocks/TableBlock.h"

// Half a block, or two halves in one cell. The metadata is the variant, 0 to 6, which has the look of another block;
// the slab item keeps it as its durability.
class SlabBlock : public TableBlock {
 public:
  explicit SlabBlock(const BlockRow& row);

  bool IsDoubleSlab() const { return Id() == BlockSet::DOUBLE_SLAB_ID; }
  static const char* GetFullSlabName(int metadata);         // the key of the variant's text
  static std::string GetFullDisplaySlabName(int metadata);  // the text

  std::vector<ItemStack> GetSubBlocks() const override;
  // Takes up the light around it, since it lies half open.
  void OnBlockAdded(Map& map, Vector3i position) const override;

  Vector3 GetSize(BlockData) const override { return {1, IsDoubleSlab() ? 1 : 0.5f, 1}; }
  Vector3 GetCenterOffset(BlockData) const override { return {0, IsDoubleSlab() ? 0 : -0.25f, 0}; }

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Vector3i GetAlphaCoords(CubeFace face) const override;
};

class SnowPlateBlock : public TableBlock {
 public:
  explicit SnowPlateBlock(const BlockRow& row) : TableBlock(row) { _iconLocalYScale = 0.125f; }

  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;

  Vector3 GetSize(BlockData) const override { return {1, 0.125f, 1}; }
  Vector3 GetCenterOffset(BlockData) const override { return {0, -0.4375f, 0}; }
  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
};
