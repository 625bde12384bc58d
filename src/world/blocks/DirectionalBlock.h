// Blocks with a front: chests, furnaces, pumpkins; and the ladder, which hangs on the side of a block. Their metadata
// is the facing: 2 West, 3 East, 4 South, 5 and all others North. As cubes their tiles are front, other sides, and
// ends.
#pragma once

#include "world/blocks/TableBlock.h"

// The face that shows on that side when the front looks that way.
CubeFace Turned(CubeFace face, CardinalDirections direction);

class DirectionalBlock : public TableBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::DirectionalCube;
  using TableBlock::TableBlock;

  void SetFaces(std::span<const Tile> tiles) override;

  // Placed relative to the player, the front looks at them; else it looks the way that the tapped side does.
  BlockMetaData GetMetaData(CardinalDirections facing, Map& map, Vector3i cursor) const override;
  CardinalDirections GetDirection(int metadata) const override;
  CubeFace TransformFace(CubeFace face, CardinalDirections direction) const override { return Turned(face, direction); }
  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
};

class LadderBlock : public DirectionalBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Ladder;
  using DirectionalBlock::DirectionalBlock;

  // NOLINTNEXTLINE(bugprone-parent-virtual-call): it is no cube, and takes its tiles as they come
  void SetFaces(std::span<const Tile> tiles) override { Block::SetFaces(tiles); }

  bool IsPlacedRelativePlayer() const override { return false; }
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;

  Vector3 GetSize(BlockData cell) const override;
  Vector3 GetCenterOffset(BlockData cell) const override;

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Rectangle GetPreviewFace(CubeFace face, int metadata) const override;
  Vector3i GetAlphaCoords(CubeFace) const override { return Vector3i::Zero; }
};

// From the middle of a cell towards the block that a thin plate with this facing hangs on.
Vector3 TowardsSupport(CardinalDirections facing, float distance);
