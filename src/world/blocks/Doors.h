// Doors of two cells, and hatches. Bit 2 of their metadata says whether they are open, bits 0-1 which way they stand.
#pragma once

#include "world/blocks/TableBlock.h"

// Blocks of two cells, each with its own metadata: bits 0-1 as in PlacedDirection, bit 3 in the upper or far one.
// Breaking either breaks both.
class TwoCellBlock : public TableBlock {
 public:
  using TableBlock::TableBlock;

  CardinalDirections GetDirection(int metadata) const override { return PlacedDirection(metadata); }
  bool BreakBlock(Map& map, Vector3i position, std::optional<float> particlesLight = {}) const override;

 protected:
  static constexpr int kSecond = 8;
  // From a cell to where its other half should be.
  virtual Vector3i TowardsOther(int metadata) const = 0;
  // Where its other half is; none when something else stands there.
  std::optional<Vector3i> FindOther(const Map& map, Vector3i position) const;
};

class DoorBlock : public TwoCellBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Door;
  using TwoCellBlock::TwoCellBlock;

  // Whether the door of which this cell is a half stands open.
  static bool IsDoorOpen(const Map& map, Vector3i position);

  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  // Beside a closed door of the same kind, the second leaf swings the other way.
  BlockMetaData GetMetaData(CardinalDirections facing, Map& map, Vector3i cursor) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;

  Vector3 GetSize(BlockData cell) const override;
  Vector3 GetCenterOffset(BlockData cell) const override;
  Vector3 GetCursorSize(BlockData cell) const override;
  Vector3 GetCursorCenterOffset(BlockData cell, const Map& map, Vector3i position) const override;

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Rectangle GetPreviewFace(CubeFace face, int metadata) const override;

 protected:
  Vector3i TowardsOther(int metadata) const override { return metadata & kSecond ? Vector3i::Down : Vector3i::Up; }
};

// A hatch that hangs on the side of a block.
class TrapDoorBlock : public TableBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::TrapDoor;
  explicit TrapDoorBlock(const BlockRow& row) : TableBlock(row) { _iconLocalYScale = 0.1875f; }

  bool IsPlacedRelativePlayer() const override { return false; }
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  BlockMetaData GetMetaData(CardinalDirections side, Map& map, Vector3i cursor) const override;
  CardinalDirections GetDirection(int metadata) const override;  // 0 West, 1 South, 2 East, 3 North
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;

  Vector3 GetSize(BlockData cell) const override;
  Vector3 GetCenterOffset(BlockData cell) const override;

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Rectangle GetPreviewFace(CubeFace face, int metadata) const override;
};
