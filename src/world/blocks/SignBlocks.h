// Signs: boards on a post, turned in 16 steps, and boards on a wall, which face the way that ladders do. Their text is
// kept by a SignTileEntity. Placing one opens its window at once.
#pragma once

#include "world/blocks/DirectionalBlock.h"

// Where the text of a sign hangs.
class ISignBlock {
 public:
  virtual ~ISignBlock() = default;
  virtual float TextOffsetZ() const = 0;                   // of the letters, before the board
  virtual Vector3 TextPositionOffset() const = 0;          // from the middle of the cell
  virtual float GetRotationAngle(int metadata) const = 0;  // about the vertical axis, in degrees
};

class StandingSignBlock : public TableBlock, public ISignBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::StandingSign;
  explicit StandingSignBlock(const BlockRow& row) : TableBlock(row) {}

  float TextOffsetZ() const override { return -0.045f; }
  Vector3 TextPositionOffset() const override { return {0, 0.35f, 0}; }
  float GetRotationAngle(int metadata) const override { return static_cast<float>(metadata) * 22.5f; }

  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  void OnBlockAdded(Map& map, Vector3i position) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
  std::shared_ptr<TileEntity> CreateTileEntity() const override;

  Vector3 GetSize(BlockData) const override { return {0.5f, 1, 0.5f}; }
  Vector3 GetCollisionSize(BlockData, const Map&, Vector3i) const override { return Vector3(0); }

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  // Of the board; towards Bottom, of the post.
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
};

class WallSignBlock : public DirectionalBlock, public ISignBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::WallSign;
  explicit WallSignBlock(const BlockRow& row) : DirectionalBlock(row) {}

  float TextOffsetZ() const override { return 0.393f; }
  Vector3 TextPositionOffset() const override { return Vector3(0); }
  float GetRotationAngle(int metadata) const override;

  // NOLINTNEXTLINE(bugprone-parent-virtual-call): it is no cube, and takes its tiles as they come
  void SetFaces(std::span<const Tile> tiles) override { Block::SetFaces(tiles); }

  bool IsPlacedRelativePlayer() const override { return false; }
  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  // Other codes than those of ladders: 2 North, 3 South, 4 West, 5 East.
  BlockMetaData GetMetaData(CardinalDirections side, Map& map, Vector3i cursor) const override;
  CardinalDirections GetDirection(int metadata) const override;
  void OnBlockAdded(Map& map, Vector3i position) const override;
  void OnNeighborBlockChange(Map& map, Vector3i position) const override;
  std::shared_ptr<TileEntity> CreateTileEntity() const override;

  Vector3 GetSize(BlockData cell) const override;
  Vector3 GetCenterOffset(BlockData cell) const override;
  Vector3 GetCollisionSize(BlockData, const Map&, Vector3i) const override { return Vector3(0); }

  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Vector3i GetAlphaCoords(CubeFace) const override { return Vector3i::Zero; }
};
