/*
 * Turns a facing into metadata when a block is placed, and metadata back into a facing whenever
 * the block is drawn or its support is checked. Cubes use the facing to map their own faces to the
 * sides of the cell; ladders use it to find the block behind them and to move their thin plate
 * against it.
 */
#include "world/blocks/DirectionalBlock.h"

#include <array>

#include "engine/Errors.h"
#include "world/Map.h"

void DirectionalBlock::SetFaces(std::span<const Tile> tiles) {
  if (tiles.size() != 3) throw ArgumentOutOfRangeError("tiles", Name() + " needs tiles for front, sides and ends");
  Tile front = tiles[0], side = tiles[1], end = tiles[2];
  Block::SetFaces(std::array{front, side, side, side, end, end});
}

BlockMetaData DirectionalBlock::GetMetaData(CardinalDirections facing, Map&, Vector3i) const {
  return DataFor(IsPlacedRelativePlayer() ? Inverse(facing) : facing, {5, 4, 3, 2, 0, 0, 0});
}

CardinalDirections DirectionalBlock::GetDirection(int metadata) const {
  // Undoes the list in GetMetaData: 5 gives 0, North, and 2 gives 3, West. Change both together.
  return metadata >= 2 && metadata <= 5 ? static_cast<CardinalDirections>(5 - metadata) : CardinalDirections::North;
}

// North leaves each face as it is. East takes Front to Right, Right to Back, Back to Left and Left
// to Front; West goes the other way round.
CubeFace Turned(CubeFace face, CardinalDirections direction) {
  using enum CubeFace;
  static constexpr CubeFace kTurned[4][4] = {
      // North, South, East, West
      {Front, Back, Right, Left},
      {Back, Front, Left, Right},
      {Right, Left, Back, Front},
      {Left, Right, Front, Back},
  };
  if (face >= Top || direction > CardinalDirections::West) return face;
  return kTurned[static_cast<size_t>(face)][static_cast<size_t>(direction)];
}

uint8_t DirectionalBlock::GetVisibleFaces(BlockData cell, const Neighbours& around,
                                          std::optional<CubeFace> onlyFace) const {
  CardinalDirections direction = GetDirection(cell.Data());
  return MaskOfFaces(onlyFace, [&](CubeFace face) {
    BlockData neighbour = around[TransformFace(face, direction)];
    // A see-through neighbour of the same id that is turned otherwise leaves the face visible,
    // whatever IsSeenPast says.
    bool isTurnedOtherwise = neighbour.Id() == cell.Id() && neighbour.Data() != cell.Data();
    return IsSeenPast(cell, neighbour) || (neighbour.IsTransparent() && isTurnedOtherwise);
  });
}

// ---- Ladders ----

bool LadderBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                              CardinalDirections facing) const {
  if (side > CardinalDirections::West) return false;
  const Block* support = map.GetBlock(hitPosition);
  return IsFirm(support) && support->Id() != BlockSet::FARMLAND_ID && support->Id() != BlockSet::SLAB_ID &&
         Block::CanBePlaced(map, side, hitPosition, facing);
}

void LadderBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  // The support is behind the ladder, opposite to its facing.
  FallWithout(map, position, Inverse(GetDirection(map.GetBlockData(position).Data())));
}

Vector3 LadderBlock::GetSize(BlockData cell) const {
  bool runsAlongZ = GetDirection(cell.Data()) >= CardinalDirections::East;
  return runsAlongZ ? Vector3(0.125f, 1, 1) : Vector3(1, 1, 0.125f);
}

Vector3 LadderBlock::GetCenterOffset(BlockData cell) const {
  // The plate is 0.125 thick, so its middle lies 0.5 - 0.0625 = 0.4375 from the middle of the
  // cell, and its back touches the support.
  return TowardsSupport(GetDirection(cell.Data()), 0.4375f);
}

uint8_t LadderBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace> onlyFace) const {
  return DirectionalBlock::GetVisibleFaces(cell, around, onlyFace) | Bit(CubeFace::Front);
}

Rectangle LadderBlock::GetFace(CubeFace face, CardinalDirections, int) const {
  return face >= CubeFace::Top ? Rectangle{} : TileFace(0);
}

Rectangle LadderBlock::GetPreviewFace(CubeFace, int) const {
  return TileFace(0);
}

Vector3 TowardsSupport(CardinalDirections facing, float distance) {
  Vector3 way(Vector3i(Inverse(facing)).InvertXCoord());  // the scene's x runs the other way
  return way * distance;
}
