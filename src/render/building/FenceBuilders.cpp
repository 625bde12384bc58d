#include "render/building/BlockBuilder.h"
#include "render/building/ShapeBuilders.h"
#include "world/blocks/Fences.h"

namespace {

using enum CubeFace;

// In sixteenths of a block.
constexpr Box Sixteenths(Vector3 min, Vector3 max) {
  return {min / 16.0f, max / 16.0f};
}

}  // namespace

// ---- Fences: a post, and two rails towards each neighbour that they join ----

void BuildFence(BuiltBlock& fence) {
  static constexpr Box kPost = Sixteenths({-1, -8, -1}, {1, 8, 1});
  static constexpr Box kRails[] = {Sixteenths({-1, 4, 1}, {1, 6, 8}), Sixteenths({-1, -2, 1}, {1, 0, 8})};

  auto isJoined = [&](CubeFace side) { return side < Top && FenceBlock::CheckNeighborBlocks(fence.around[side]); };
  auto add = [&](const Box& box, CubeFace face, int quarters) {
    CubeFace side = Turned(face, quarters);
    fence.AddFace(Turned(SideOf(box, face), quarters), fence.block.GetFace(face, CardinalDirections::None, 0), side,
                  isJoined(side) ? Vector3i::Zero : Vector3i(side));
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

void BuildFenceGate(BuiltBlock& built) {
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
  const auto& gate = static_cast<const FenceGateBlock&>(built.block);
  int metadata = built.cell.Data();
  bool isOpen = metadata & kOpenBit;
  int quarters = metadata + 2;
  uint8_t shown = gate.GetVisibleFaces(built.cell, built.around, {});

  auto add = [&](const Box& box, CubeFace face, const Rectangle& part) {
    built.AddFace(Turned(SideOf(box, face), quarters), part, Turned(face, quarters), Vector3i::Zero);
  };
  for (const Leaf& leaf : isOpen ? kOpen : kClosed) {
    for (const Box& rail : leaf.rails) {
      for (CubeFace face : {isOpen ? Right : Front, isOpen ? Left : Back, Top, Bottom})
        add(rail, face, gate.GetSideFace());
    }
    for (const Box& post : {leaf.outerPost, leaf.innerPost}) {
      for (CubeFace face : kFaces) {
        if (IsShown(shown, face)) add(post, face, gate.GetFace(face, CardinalDirections::North, 0));
      }
    }
  }
}
