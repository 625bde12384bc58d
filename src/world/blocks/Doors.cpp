/*
 * Keeps doors and hatches in the metadata of their cells: two low bits for the direction, one bit
 * for open and, in blocks of two cells, one for the second half. Placing picks these bits, a tap
 * flips the open bit, and sizes, offsets and faces are worked out from them each time. Both halves
 * of a door store the open bit, so whatever changes one half has to find the other and change it
 * as well.
 */
#include "world/blocks/Doors.h"

#include <algorithm>
#include <array>

#include "world/Map.h"

namespace {

constexpr int kOpen = 4;

// Turns the open bit of a cell round.
void Toggle(Map& map, Vector3i position) {
  BlockData cell = map.GetBlockData(position);
  cell.SetData(cell.Data() ^ kOpen);
  map.SetBlockForAll(cell, position);
}

// Works only because CubeFace numbers its faces in the order of Vector3i::Directions. The vector
// must be one of those directions; any other gives a number past the last face.
CubeFace FaceTowards(Vector3i direction) {
  auto found = std::find(Vector3i::Directions.begin(), Vector3i::Directions.end(), direction);
  return static_cast<CubeFace>(found - Vector3i::Directions.begin());
}

// Expects the metadata from before the toggle: a set open bit means that the door is now closing.
void PlaySwing(Map& map, Vector3i position, int metadata) {
  map.Sounded.Raise(metadata & kOpen ? "DoorClose" : "DoorOpen", position);
}

}  // namespace

// ---- Two cells ----

std::optional<Vector3i> TwoCellBlock::FindOther(const Map& map, Vector3i position) const {
  BlockData cell = map.GetBlockData(position);
  Vector3i place = position + TowardsOther(cell.Data());
  BlockData other = map.GetBlockData(place);
  // The xor leaves kSecond set only if exactly one of the two cells is a second half, so two lower
  // halves side by side are no pair.
  bool isHalfOfThis = other.Id() == Id() && (other.Data() ^ cell.Data()) & kSecond;
  // The halves of a bed lie in line; else two beds head to head would pass for one.
  bool isInLine = Shape() != ::Shape::Bed || (other.Data() & 3) == (cell.Data() & 3);
  return isHalfOfThis && isInLine ? std::optional(place) : std::nullopt;
}

bool TwoCellBlock::BreakBlock(Map& map, Vector3i position, std::optional<float> particlesLight) const {
  if (map.GetBlockData(position).Id() != Id()) return false;
  // Has to come before the break, since the way to the other half is read from this cell's
  // metadata. The other half is then broken through Block directly; a virtual call would come back
  // here.
  std::optional<Vector3i> other = FindOther(map, position);
  Block::BreakBlock(map, position, particlesLight);
  if (other) Block::BreakBlock(map, *other);
  return true;
}

// ---- Doors ----

bool DoorBlock::IsDoorOpen(const Map& map, Vector3i position) {
  int metadata = map.GetBlockData(position).Data();
  if (metadata & kSecond) metadata = map.GetBlockData(position + Vector3i::Down).Data();
  return metadata & kOpen;
}

bool DoorBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition, CardinalDirections facing) const {
  Vector3i lower = hitPosition + Vector3i(side);
  BlockData above = map.GetBlockData(lower + Vector3i::Up);
  if (above.IsDestroyable() && !above.Block()->Material().Replaceable()) return false;

  const Block* there = map.GetBlock(lower);
  if (there && (there->Material() == BlockMaterial::Snow || there->Material() == BlockMaterial::Grass)) return false;

  const Block* floor = map.GetBlock(lower + Vector3i::Down);
  // Only the top side passes, so the floor tested is the tapped block itself.
  return IsFirm(floor) && floor->Id() != BlockSet::SLAB_ID && side == CardinalDirections::Top &&
         Block::CanBePlaced(map, side, hitPosition, facing);
}

BlockMetaData DoorBlock::GetMetaData(CardinalDirections facing, Map& map, Vector3i cursor) const {
  // From the block under the door to where another leaf may stand, for North, South, East, West and the rest.
  static constexpr Vector3i kBeside[] = {{1, 1, 0}, {-1, 1, 0}, {0, 1, 1}, {0, 1, -1}, {1, 0, 0}};
  Vector3i beside = kBeside[std::min<size_t>(static_cast<size_t>(facing), 4)];
  int metadata = DataFor(facing, {2, 0, 3, 1, 1, 1, 1}).dataLo;
  BlockData neighbour = map.GetBlockData(cursor + beside);
  // Next to a closed door that faces the same way, the new leaf is stored as an open one turned
  // back by one, so that the pair opens apart. Facing North gives 2, which becomes 1 with the open
  // bit, 5. EdgeOf(5) is 2 again, in line with the neighbour. After a tap on each, the leaves
  // stand at the edges 1 and 3, opposite each other.
  if (neighbour.Id() == Id() && neighbour.Data() == metadata) metadata = ((metadata + 3) & 3) | kOpen;
  return {static_cast<uint8_t>(metadata), static_cast<uint8_t>(metadata | kSecond), Vector3i::Up};
}

void DoorBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  FallWithout(map, position, Vector3i::Down);
}

bool DoorBlock::OnBlockActivated(Map& map, Vector3i position, int metadata, Actor&) const {
  PlaySwing(map, position, metadata);
  std::optional<Vector3i> other = FindOther(map, position);
  Toggle(map, position);
  if (other) Toggle(map, *other);
  return true;
}

namespace {

// Which edge of its cell a door stands at: as closed doors of direction 0 to 3 do. An open one has turned by one.
int EdgeOf(int metadata) {
  return (metadata + (metadata & kOpen ? 1 : 0)) & 3;
}

}  // namespace

Vector3 DoorBlock::GetSize(BlockData cell) const {
  return EdgeOf(cell.Data()) & 1 ? Vector3(0.125f, 1, 1) : Vector3(1, 1, 0.125f);
}

Vector3 DoorBlock::GetCenterOffset(BlockData cell) const {
  static constexpr Vector3 kOffsets[] = {{0, 0, 0.4375f}, {0.4375f, 0, 0}, {0, 0, -0.4375f}, {-0.4375f, 0, 0}};
  return kOffsets[EdgeOf(cell.Data())];
}

Vector3 DoorBlock::GetCursorSize(BlockData cell) const {
  // Adding 1.01 to a height of 1 makes the cursor cover both halves; GetCursorCenterOffset moves
  // it by half a cell towards the other half.
  return GetSize(cell) + Vector3(0.01f, 1.01f, 0.01f);
}

Vector3 DoorBlock::GetCursorCenterOffset(BlockData cell, const Map&, Vector3i) const {
  return GetCenterOffset(cell) + Vector3(0, cell.Data() & kSecond ? -0.5f : 0.5f, 0);
}

uint8_t DoorBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace>) const {
  return kSides |
         MaskOfFaces({}, [&](CubeFace face) { return face >= CubeFace::Top && IsSeenPast(cell, around[face]); });
}

Rectangle DoorBlock::GetFace(CubeFace face, CardinalDirections, int metadata) const {
  static constexpr float kEdge = 0.125f;
  // The first tile of the row is the upper half, the second the lower one.
  Tile upper = _row.tiles[0], half = metadata & kSecond ? upper : _row.tiles[1];
  switch (face) {
    case CubeFace::Front:
      // The negative width mirrors the tile, so that both sides of the door show the same picture
      // from front and back.
      return TileRectangle(half, {1, 0}, -1);
    case CubeFace::Back:
      return TileRectangle(half);
    case CubeFace::Right:
    case CubeFace::Left:
      return TileRectangle(half, {0, 0}, kEdge);
    default:
      return TileRectangle(upper, {0, 0}, 1, kEdge);
  }
}

Rectangle DoorBlock::GetPreviewFace(CubeFace, int) const {
  Rectangle whole = TileFace(1);  // the lower half lies below the upper one
  whole.height *= 2;
  return whole;
}

// ---- Hatches ----

bool TrapDoorBlock::CanBePlaced(Map& map, CardinalDirections side, Vector3i hitPosition,
                                CardinalDirections facing) const {
  return side <= CardinalDirections::West && IsFirm(map.GetBlock(hitPosition)) &&
         Block::CanBePlaced(map, side, hitPosition, facing);
}

BlockMetaData TrapDoorBlock::GetMetaData(CardinalDirections side, Map&, Vector3i) const {
  // GetDirection reads this back: North is stored as 3, South as 1, East as 2 and West as 0. Any
  // other side is stored as East.
  return DataFor(side, {3, 1, 2, 0, 2, 2, 2});
}

CardinalDirections TrapDoorBlock::GetDirection(int metadata) const {
  using enum CardinalDirections;
  static constexpr std::array kDirections{West, South, East, North};
  return kDirections[metadata & 3];
}

void TrapDoorBlock::OnNeighborBlockChange(Map& map, Vector3i position) const {
  FallWithout(map, position, Inverse(GetDirection(map.GetBlockData(position).Data())));
}

bool TrapDoorBlock::OnBlockActivated(Map& map, Vector3i position, int metadata, Actor&) const {
  PlaySwing(map, position, metadata);
  Toggle(map, position);
  return true;
}

Vector3 TrapDoorBlock::GetSize(BlockData cell) const {
  // A closed hatch lies flat at the top of its cell. An open one stands upright, thin along z for
  // odd directions and along x for even ones, as the offsets below expect.
  if (!(cell.Data() & kOpen)) return {1, 0.1875f, 1};
  return cell.Data() & 1 ? Vector3(1, 1, 0.1875f) : Vector3(0.1875f, 1, 1);
}

Vector3 TrapDoorBlock::GetCenterOffset(BlockData cell) const {
  static constexpr float kOffset = 0.4062f;
  static constexpr Vector3 kOpened[] = {{kOffset, 0, 0}, {0, 0, kOffset}, {-kOffset, 0, 0}, {0, 0, -kOffset}};
  return cell.Data() & kOpen ? kOpened[cell.Data() & 3] : Vector3(0, kOffset, 0);
}

uint8_t TrapDoorBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace>) const {
  bool isOpen = cell.Data() & kOpen;
  auto neighbourOf = [&](CubeFace face) {
    // An open hatch has tipped over, so its Right face looks up and its Left face looks down. The
    // remaining faces are only turned about the vertical axis, by a quarter for each step of the
    // direction.
    if (isOpen && face == CubeFace::Right) return around[CubeFace::Top];
    if (isOpen && face == CubeFace::Left) return around[CubeFace::Bottom];
    return around[FaceTowards(Vector3i(face).RotateAroundYAxis((cell.Data() & 3) * -90))];
  };
  return MaskOfFaces({}, [&](CubeFace face) {
    if (face >= CubeFace::Top) return true;
    BlockData neighbour = neighbourOf(face);
    if (neighbour.Id() != Id()) return IsSeenPast(cell, neighbour);
    bool bothAreClosed = !isOpen && !(neighbour.Data() & kOpen);
    // Between two hatches a face is hidden if both are closed or their metadata is equal: 0 beside
    // 1 hides it, 4 beside 0 shows it.
    return neighbour.Data() != cell.Data() && !bothAreClosed;
  });
}

Rectangle TrapDoorBlock::GetFace(CubeFace face, CardinalDirections, int) const {
  if (face == CubeFace::Top) return TileFace(0);
  if (face == CubeFace::Bottom) return TileRectangle(_row.tiles[0], {1, 0}, -1);
  return TileRectangle(_row.tiles[0], {0, 0}, 1, 0.125f);
}

Rectangle TrapDoorBlock::GetPreviewFace(CubeFace face, int metadata) const {
  // Both ends show the whole tile, and the sides share the thin strip that GetFace cuts for Left.
  CubeFace shown = face >= CubeFace::Top ? CubeFace::Top : CubeFace::Left;
  return GetFace(shown, CardinalDirections::North, metadata);
}
