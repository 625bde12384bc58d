/*
 * Builds fences and gates out of boxes and sends each chosen side of a box through AddBeam. There
 * the side gets its strip of wood and is turned by quarters to the way the block stands. The
 * visible faces that the block reports thin out the posts; the rails are added whatever they say.
 */
#include <algorithm>
#include <utility>

#include "render/building/BlockBuilder.h"
#include "render/building/ShapeBuilders.h"
#include "world/blocks/Fences.h"

namespace {

using enum CubeFace;

// In sixteenths of a block.
constexpr Box Sixteenths(Vector3 min, Vector3 max) {
  return {min / 16.0f, max / 16.0f};
}

// Adds a side of a beam with the grain of the wood along it: a strip of the tile's uppermost board, as large as the
// side.
void AddBeam(BuiltBlock& built, const Box& beam, CubeFace face, int quarters, Vector3i litBy) {
  Corners corners = SideOf(beam, face);
  float length = glm::distance(corners[0], corners[3]), thickness = glm::distance(corners[0], corners[1]);
  // The edge from corner 0 to corner 3 has to be the long one, as the grain follows it. A post's
  // side that comes with length 0.125 and thickness 1 moves its corners on by one and leaves with
  // 1 and 0.125.
  if (thickness > length) {
    std::rotate(corners.begin(), corners.begin() + 1, corners.end());
    std::swap(length, thickness);
  }
  constexpr float kTile = 1.0f / 16, kJoint = kTile / 16;
  Rectangle board = built.block.GetFace(Front, CardinalDirections::North, 0);
  // The strip begins a sixteenth of a tile below the upper edge and goes down by the thickness:
  // 0.125 takes two sixteenths of the tile.
  float top = board.y + board.height - kJoint;
  built.AddFace(Turned(corners, quarters), {board.x, top - thickness * kTile, length * kTile, thickness * kTile},
                Turned(face, quarters), litBy);
}

}  // namespace

// ---- Fences: a post, and two rails towards each neighbour that they join ----

void BuildFence(BuiltBlock& fence) {
  static constexpr Box kPost = Sixteenths({-1, -8, -1}, {1, 8, 1});
  // Made for the neighbour at +z and turned for the others: from the surface of the post at 1 to
  // the border of the cell at 8. Both ends are hidden there, so they get no faces.
  static constexpr Box kRails[] = {Sixteenths({-1, 4, 1}, {1, 6, 8}), Sixteenths({-1, -2, 1}, {1, 0, 8})};

  auto isJoined = [&](CubeFace side) { return FenceBlock::CheckNeighborBlocks(fence.around[side]); };
  auto add = [&](const Box& box, CubeFace face, int quarters) {
    CubeFace side = Turned(face, quarters);
    // A side towards a joined neighbour takes the light of the fence's own cell, any other that of
    // the cell it looks at.
    AddBeam(fence, box, face, quarters, isJoined(side) ? Vector3i::Zero : Vector3i(side));
  };

  uint8_t shown = fence.block.GetVisibleFaces(fence.cell, fence.around);
  for (CubeFace face : kFaces) {
    if (IsShown(shown, face)) add(kPost, face, 0);
  }
  for (int quarters : {0, 2, 1, 3}) {
    if (!isJoined(Turned(Front, quarters))) continue;
    for (const Box& rail : kRails) {
      for (CubeFace face : {Right, Left, Top, Bottom}) add(rail, face, quarters);
    }
  }
}

// ---- Gates: two leaves of two posts and two rails ----

void BuildFenceGate(BuiltBlock& gate) {
  struct Leaf {
    Box outerPost, innerPost, rails[2];
  };
  // clang-format off
  static constexpr Leaf kClosed[] = {
      {Sixteenths({-8, -3, -1}, {-6, 8, 1}), Sixteenths({-2, -2, -1}, { 0, 7, 1}),
       {Sixteenths({-6, 4, -1}, {-2, 7, 1}), Sixteenths({-6, -2, -1}, {-2, 1, 1})}},
      {Sixteenths({ 6, -3, -1}, { 8, 8, 1}), Sixteenths({ 0, -2, -1}, { 2, 7, 1}),
       {Sixteenths({ 2, 4, -1}, { 6, 7, 1}), Sixteenths({ 2, -2, -1}, { 6, 1, 1})}},
  };
  // Swung towards +z.
  static constexpr Leaf kOpen[] = {
      {Sixteenths({-8, -3, -1}, {-6, 8, 1}), Sixteenths({-8, -2, 5}, {-6, 7, 7}),
       {Sixteenths({-8, 4, 1}, {-6, 7, 5}), Sixteenths({-8, -2, 1}, {-6, 1, 5})}},
      {Sixteenths({ 6, -3, -1}, { 8, 8, 1}), Sixteenths({ 6, -2, 5}, { 8, 7, 7}),
       {Sixteenths({ 6, 4, 1}, { 8, 7, 5}), Sixteenths({ 6, -2, 1}, { 8, 1, 5})}},
  };
  // clang-format on
  constexpr int kOpenBit = 4;
  bool isOpen = gate.cell.Data() & kOpenBit;
  // The open bit may stay in the sum, as four more quarters are a whole turn: metadata 5 gives 7,
  // which turns like the 3 of metadata 1.
  int quarters = gate.cell.Data() + 2;
  uint8_t shown = gate.block.GetVisibleFaces(gate.cell, gate.around);

  for (const Leaf& leaf : isOpen ? kOpen : kClosed) {
    for (const Box& rail : leaf.rails) {
      // Before the turn, closed rails run along x and open ones along z. The two sides left out
      // are the ends, which lie against the posts.
      for (CubeFace face : {isOpen ? Right : Front, isOpen ? Left : Back, Top, Bottom})
        AddBeam(gate, rail, face, quarters, Vector3i::Zero);
    }
    for (const Box& post : {leaf.outerPost, leaf.innerPost}) {
      for (CubeFace face : kFaces) {
        if (IsShown(shown, face)) AddBeam(gate, post, face, quarters, Vector3i::Zero);
      }
    }
  }
}
