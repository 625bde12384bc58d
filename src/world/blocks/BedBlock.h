// A bed: a foot cell and a head cell, one step further the way the player looked. See TwoCellBlock for the metadata.
#pragma once

#include "world/blocks/Doors.h"

class BedBlock : public TwoCellBlock {
 public:
  static constexpr ::Shape kShape = ::Shape::Bed;
  using TwoCellBlock::TwoCellBlock;

  static bool IsBlockHeadOfBed(int metadata) { return metadata & kSecond; }
  static Vector3i GetDirectionV3i(int metadata);  // from foot to head

  bool CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const override;
  BlockMetaData GetMetaData(CardinalDirections facing, Map& map, Vector3i cursor) const override;
  bool OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const override;

  Vector3 GetSize(BlockData) const override { return {1, 0.5625f, 1}; }
  Vector3 GetCenterOffset(BlockData) const override { return {0, -0.21875f, 0}; }
  Vector3 GetCursorSize(BlockData cell) const override;
  Vector3 GetCursorCenterOffset(BlockData cell, const Map& map, Vector3i position) const override;

  // Its tiles: foot end, foot side, foot top, head end, head side, head top, underside.
  void SetFaces(std::span<const Tile>) override {}
  uint8_t GetVisibleFaces(BlockData cell, const Neighbours& around,
                          std::optional<CubeFace> onlyFace = {}) const override;
  CubeFace TransformFace(CubeFace face, CardinalDirections direction) const override;
  Rectangle GetFace(CubeFace face, CardinalDirections direction, int metadata) const override;
  Rectangle GetPreviewFace(CubeFace face, int metadata) const override;

 protected:
  Vector3i TowardsOther(int metadata) const override;
};
