/*
 * Places beds of two cells and chooses their cursor, visible faces and tiles. The metadata ties
 * this together: its two low bits give the direction from foot to head, and kSecond marks the
 * head. GetMetaData works out the data of both halves and the step between them, and CanBePlaced
 * takes the same step to find the cell of the head. The cursor and the faces are then derived from
 * the data of whichever half is asked.
 */
#include "world/blocks/BedBlock.h"

#include "world/Map.h"
#include "world/blocks/DirectionalBlock.h"

// The mask drops the bit of the head, so both halves of a bed give the same direction.
Vector3i BedBlock::GetDirectionV3i(int metadata) {
  static constexpr Vector3i kDirections[] = {Vector3i::Back, Vector3i::Left, Vector3i::Forward, Vector3i::Right};
  return kDirections[metadata & 3];
}

Vector3i BedBlock::TowardsOther(int metadata) const {
  return GetDirectionV3i(metadata) * (IsBlockHeadOfBed(metadata) ? -1 : 1);
}

// ---- Placing ----

bool BedBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const {
  // The foot goes in front of the block that was hit, and the head one step further.
  Vector3i foot = hitPosition + Vector3i(side);
  Vector3i head = foot + GetMetaData(facing, map, hitPosition).direction;
  // Both halves need a firm floor other than a slab. Snow and grass are refused here, before the
  // test for replaceable blocks below could let them pass.
  for (Vector3i place : {foot, head}) {
    const Block* floor = map.GetBlock(place + Vector3i::Down);
    if (!IsFirm(floor) || floor->Id() == BlockSet::SLAB_ID) return false;
    const Block* there = map.GetBlock(place);
    if (there && (there->Material() == BlockMaterial::Snow || there->Material() == BlockMaterial::Grass)) return false;
  }
  // Block::CanBePlaced is asked about the hit position, so the cell of the head is tested here: it
  // must hold nothing destroyable or a replaceable block.
  BlockData atHead = map.GetBlockData(head);
  return Block::CanBePlaced(map, side, hitPosition, facing) &&
         (!atHead.IsDestroyable() || atHead.Block()->Material().Replaceable());
}

BlockMetaData BedBlock::GetMetaData(CardinalDirections facing, Map&, Vector3i) const {
  BlockMetaData foot = DataFor(facing, {2, 0, 3, 1, 0, 0, 0});
  // For a facing past West there is no direction to lie in, and the step of zero puts both halves
  // in one cell. Foot data of 2 steps Forward and gives the head 2 | kSecond.
  bool isLying = facing <= CardinalDirections::West;
  return {foot.dataLo, static_cast<uint8_t>(foot.dataLo | kSecond),
          isLying ? GetDirectionV3i(foot.dataLo) : Vector3i::Zero};
}

bool BedBlock::OnBlockActivated(Map&, Vector3i position, int metadata, Actor&) const {
  OnBlockClicked(position, metadata);
  return true;
}

// ---- The cursor lies round both halves ----

Vector3 BedBlock::GetCursorSize(BlockData cell) const {
  // Odd data lies along x, even data along z. The box is 0.01 larger than the bed, 0.5725 against
  // 0.5625, so its lines do not fall into the faces.
  return cell.Data() & 1 ? Vector3(2.01f, 0.5725f, 1.01f) : Vector3(1.01f, 0.5725f, 2.01f);
}

// Half a step towards the other half is the middle of the bed, so both halves show the same box.
// The x is inverted because the scene's runs against the map's.
Vector3 BedBlock::GetCursorCenterOffset(BlockData cell, const Map&, Vector3i) const {
  Vector3i way = TowardsOther(cell.Data()).InvertXCoord();
  return GetCenterOffset(cell) + Vector3(way) * 0.5f;
}

// ---- Faces ----

CubeFace BedBlock::TransformFace(CubeFace face, CardinalDirections direction) const {
  return Turned(face, Inverse(direction));
}

// The top is always drawn, as the bed is lower than its cell and a block above does not cover it.
// The sides belong to the bed itself, so each is turned first to find the neighbour it really
// meets.
uint8_t BedBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace> onlyFace) const {
  CardinalDirections direction = GetDirection(cell.Data());
  return MaskOfFaces(onlyFace, [&](CubeFace face) {
    return face >= CubeFace::Top || IsSeenPast(cell, around[TransformFace(face, direction)]);
  });
}

Rectangle BedBlock::GetFace(CubeFace face, CardinalDirections, int metadata) const {
  // Indices into the tiles of the row, so their order must match the list in the header.
  enum { FootEnd, FootSide, FootTop, HeadEnd, HeadSide, HeadTop, Underside };
  // The lower part of the tile, as high as the bed.
  auto low = [&](int tile) { return TileRectangle(_row.tiles[static_cast<size_t>(tile)], {0, 0.4375f}, 1, 0.5625f); };
  bool isHead = IsBlockHeadOfBed(metadata);
  switch (face) {
    case CubeFace::Front:
      return low(HeadEnd);
    case CubeFace::Back:
      return low(FootEnd);
    case CubeFace::Right:
    case CubeFace::Left:
      return low(isHead ? HeadSide : FootSide);
    case CubeFace::Top:
      return TileFace(isHead ? HeadTop : FootTop);
    default:
      return TileFace(Underside);
  }
}

// Shows the whole bed, though it starts from the foot alone: a side 1/16 of the texture wide
// becomes 2/16 and takes in the tile of the head.
Rectangle BedBlock::GetPreviewFace(CubeFace face, int) const {
  auto foot = [&](CubeFace shown) { return GetFace(shown, CardinalDirections::North, 0); };
  if (face == CubeFace::Front) return foot(CubeFace::Back);
  if (face == CubeFace::Right) return foot(CubeFace::Front);
  Rectangle both = foot(face == CubeFace::Back ? CubeFace::Right : face);  // the head's tile lies beside the foot's
  both.width *= 2;
  return both;
}
