// Fences join the firm blocks, fences and gates beside them; the box reaches as far as the rails. Gates open away from
// whoever opens them: bits 0-1 of their metadata are the direction, bit 2 is open.
// Neither can be jumped over.
#pragma once

#include "world/blocks/TableBlock.h"

class FenceBlock : public TableBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Fence;
  using TableBlock::TableBlock;

  // Whether a fence reaches out to that neighbour.
  static bool CheckNeighborBlocks(BlockData neighbour);

  Vector3 GetSize(BlockData cell, const Map& map, Vector3i position) const override;
  Vector3 GetCenterOffset(BlockData cell, const Map& map, Vector3i position) const override;
  Vector3 GetCursorSize(BlockData cell, const Map& map, Vector3i position) const override;
  Vector3 GetCollisionSize(BlockData cell, const Map& map, Vector3i position) const override;
  Vector3 GetCollisionCenterOffset(BlockData cell, const Map& map, Vector3i position) const override;

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  Rectangle GetPreviewFace(CubeFace face, int metadata) const override;
};

class FenceGateBlock : public TableBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::FenceGate;
  using TableBlock::TableBlock;

  std::vector<ItemStack> GetDropBlocks(int metadata) const override;
  BlockMetaData GetMetaData(CardinalDirections facing, Map& map, Vector3i cursor) const override;
  CardinalDirections GetDirection(int metadata) const override { return PlacedDirection(metadata); }
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;

  Vector3 GetSize(BlockData cell) const override;
  Vector3 GetCollisionSize(BlockData cell, const Map& map, Vector3i position) const override;
  Vector3 GetCollisionCenterOffset(BlockData cell, const Map& map, Vector3i position) const override;

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  // Of the posts; Top and Bottom are those of the rails.
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Rectangle GetPreviewFace(CubeFace face, int metadata) const override;
};
