/*
 * Works out the boxes, faces and metadata of fences and their gates. A fence stores nothing about
 * its joins: each request for a box looks at the four neighbours again, so size and offset agree
 * only when asked for with the same map and position. A gate reads everything from its metadata,
 * which activation rewrites.
 */
#include "world/blocks/Fences.h"

#include "world/Map.h"
#include "world/items/Actor.h"
#include "world/items/ItemStack.h"

namespace {

constexpr int kOpen = 4;

// How much taller a fence is than it looks, for whoever wants over it.
constexpr float kExtraHeight = 0.5f;

}  // namespace

// ---- Fences ----

bool FenceBlock::CheckNeighborBlocks(BlockData neighbour) {
  // Asked by id, so that fences and gates join whatever IsSeeThrough says of them.
  if (neighbour.Id() == BlockSet::FenceId || neighbour.Id() == BlockSet::FenceGateId) return true;
  return !neighbour.IsSeeThrough();
}

namespace {

// How far the rails of a fence reach from the middle, in the scene.
struct Reach {
  Vector3 min{-0.0625f, -0.5f, -0.0625f}, max{0.0625f, 0.5f, 0.0625f};
};
// Each side stretches by itself. With a neighbour only to the Right, x runs from -0.0625 to 0.5:
// the size is 0.5625 and the centre lies at 0.21875.
Reach ReachOf(const Map& map, Vector3i position) {
  Reach reach;
  auto joins = [&](Vector3i way) { return FenceBlock::CheckNeighborBlocks(map.GetBlockData(position + way)); };
  if (joins(Vector3i::Forward)) reach.max.z = 0.5f;
  if (joins(Vector3i::Back)) reach.min.z = -0.5f;
  if (joins(Vector3i::Right)) reach.max.x = 0.5f;
  if (joins(Vector3i::Left)) reach.min.x = -0.5f;
  return reach;
}

}  // namespace

Vector3 FenceBlock::GetSize(BlockData, const Map& map, Vector3i position) const {
  Reach reach = ReachOf(map, position);
  return reach.max - reach.min;
}

Vector3 FenceBlock::GetCenterOffset(BlockData, const Map& map, Vector3i position) const {
  Reach reach = ReachOf(map, position);
  return (reach.max + reach.min) * 0.5f;
}

Vector3 FenceBlock::GetCursorSize(BlockData cell, const Map& map, Vector3i position) const {
  return GetSize(cell, map, position) + Vector3(0.01f);
}

Vector3 FenceBlock::GetCollisionSize(BlockData cell, const Map& map, Vector3i position) const {
  return GetSize(cell, map, position) + Vector3(0, kExtraHeight, 0);
}

// Moves up by half of what GetCollisionSize adds, so the foot stays put: 1.5 high round 0.25 runs
// from -0.5 to 1. Change the two together.
Vector3 FenceBlock::GetCollisionCenterOffset(BlockData cell, const Map& map, Vector3i position) const {
  return GetCenterOffset(cell, map, position) + Vector3(0, kExtraHeight / 2, 0);
}

uint8_t FenceBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace> onlyFace) const {
  return Block::GetVisibleFaces(cell, around, onlyFace) | kSides;
}

Rectangle FenceBlock::GetPreviewFace(CubeFace, int metadata) const {
  return Block::GetPreviewFace(CubeFace::Front, metadata);
}

// ---- Gates ----

std::vector<ItemStack> FenceGateBlock::GetDropBlocks(int) const {
  return {ItemStack(BlockSet::FenceGateItem)};
}

// GetDirection reads these values back through PlacedDirection, so the table has to agree with it.
BlockMetaData FenceGateBlock::GetMetaData(CardinalDirections facing, Map&, Vector3i) const {
  return DataFor(facing, {2, 0, 3, 1, 0, 0, 0});
}

bool FenceGateBlock::OnBlockActivated(Map& map, Vector3i position, int metadata, Actor& actor) const {
  int changed = metadata ^ kOpen;
  bool facesActor = actor.GetPlayerDirection() == Inverse(GetDirection(metadata));
  // Only on opening. Metadata 1 becomes 5, and 7 if the gate faces the actor; closing 7 gives 3,
  // so the turn remains.
  if (changed & kOpen && facesActor) changed ^= 2;  // opens away from them

  BlockData cell = map.GetBlockData(position);
  cell.SetData(changed);
  map.SetBlockForAll(cell, position);
  return true;
}

Vector3 FenceGateBlock::GetSize(BlockData cell) const {
  // Bit 0 alone picks the axis, so the turn made on opening leaves the box as it was.
  return cell.Data() & 1 ? Vector3(0.125f, 1, 1) : Vector3(1, 1, 0.125f);
}

// An open gate has an empty box and can be walked through; a closed one is 1.5 high.
Vector3 FenceGateBlock::GetCollisionSize(BlockData cell, const Map&, Vector3i) const {
  return cell.Data() & kOpen ? Vector3(0) : GetSize(cell) + Vector3(0, kExtraHeight, 0);
}

Vector3 FenceGateBlock::GetCollisionCenterOffset(BlockData cell, const Map&, Vector3i) const {
  return cell.Data() & kOpen ? Vector3(0) : Vector3(0, kExtraHeight / 2, 0);
}

uint8_t FenceGateBlock::GetVisibleFaces(BlockData cell, const Neighbours& around, std::optional<CubeFace>) const {
  uint8_t always = kSides | Bit(CubeFace::Bottom);
  if (around[CubeFace::Top].Id() == Id()) always |= Bit(CubeFace::Top);
  return Block::GetVisibleFaces(cell, around) | always;
}

Rectangle FenceGateBlock::GetFace(CubeFace face, CardinalDirections, int) const {
  // Relies on Top and Bottom coming after the sides in CubeFace.
  return TileRectangle(_row.tiles[0], {0, 0}, 0.5f, face >= CubeFace::Top ? 0.5f : 0.75f);
}

Rectangle FenceGateBlock::GetPreviewFace(CubeFace face, int metadata) const {
  return face == CubeFace::Left ? GetFace(face, CardinalDirections::None, metadata) : TileFace(0);
}
