// Doors, hatches and beds: one box each, turned by bits 0-1 of the metadata.
#include <algorithm>

#include "render/building/BlockBuilder.h"
#include "render/building/ShapeBuilders.h"

namespace {

using enum CubeFace;

constexpr int kOpen = 4;

Rectangle PartOf(const BuiltBlock& built, CubeFace face) {
  return built.block.GetFace(face, CardinalDirections::None, built.cell.Data());
}

// Sides are lit from beside, top and bottom by the block's own cell.
Vector3i LightOf(CubeFace side) {
  return side >= Top ? Vector3i::Zero : Vector3i(side);
}

}  // namespace

void BuildDoor(BuiltBlock& door) {
  // A hair inside the cell, or it would flicker against the wall.
  static constexpr Box kClosed{{-0.5f, -0.5f, -0.495f}, {0.5f, 0.5f, -0.38f}};
  static constexpr Box kOpened{{-0.5f, -0.5f, 0.38f}, {0.5f, 0.5f, 0.495f}};
  bool isOpen = door.cell.Data() & kOpen;
  int quarters = door.cell.Data() + (isOpen ? 1 : 2);
  CubeFace inside = isOpen ? Back : Front;

  uint8_t shown = door.block.GetVisibleFaces(door.cell, door.around);
  for (CubeFace face : kFaces) {
    if (!IsShown(shown, face)) continue;
    CubeFace side = Turned(face, quarters);
    door.AddFace(Turned(SideOf(isOpen ? kOpened : kClosed, face), quarters), PartOf(door, face), side,
                 face == inside ? Vector3i::Zero : LightOf(side));
  }
}

void BuildTrapDoor(BuiltBlock& hatch) {
  static constexpr Box kClosed{{-0.5f, 0.3125f, -0.5f}, {0.5f, 0.5f, 0.5f}};
  // An open one hangs down at its support: what looked up now looks back into the cell.
  static constexpr std::array kOpened{Front, Back, Top, Bottom, Left, Right};
  auto hang = [](Corners corners) {
    for (Vector3& corner : corners) corner = {0.8125f - corner.y, corner.x, corner.z};
    return corners;
  };
  bool isOpen = hatch.cell.Data() & kOpen;
  int quarters = -hatch.cell.Data();

  uint8_t shown = hatch.block.GetVisibleFaces(hatch.cell, hatch.around);
  for (CubeFace face : kFaces) {
    if (!IsShown(shown, face)) continue;
    Corners corners = SideOf(kClosed, face);
    // The upper edge of the tile is where the hinges are.
    if (face >= Top) std::rotate(corners.begin(), corners.begin() + (face == Top ? 1 : 3), corners.end());
    CubeFace side = Turned(isOpen ? kOpened[static_cast<size_t>(face)] : face, quarters);
    hatch.AddFace(Turned(isOpen ? hang(corners) : corners, quarters), PartOf(hatch, face), side,
                  face >= Top ? Vector3i::Zero : Vector3i(side));
  }
}

void BuildBed(BuiltBlock& bed) {
  // The sides reach down to the floor, their tiles show the legs.
  static constexpr Box kFrame{{-0.5f, -0.5f, -0.5f}, {0.5f, 0.0625f, 0.5f}};
  static constexpr float kUnderside = -0.3125f;
  int quarters = bed.cell.Data();

  uint8_t shown = bed.block.GetVisibleFaces(bed.cell, bed.around);
  for (CubeFace face : kFaces) {
    if (!IsShown(shown, face)) continue;
    Corners corners = SideOf(kFrame, face);
    // The head lies towards the back, so that is where its end shows.
    Rectangle part = PartOf(bed, face == Front ? Back : face == Back ? Front : face);
    // The tiles show the foot on the left and the head on the right.
    if (face == Top) std::rotate(corners.begin(), corners.begin() + 1, corners.end());
    if (face == Right) part = {part.x + part.width, part.y, -part.width, part.height};
    if (face == Bottom) {
      for (Vector3& corner : corners) corner.y = kUnderside;
    }
    CubeFace side = Turned(face, quarters);
    bed.AddFace(Turned(corners, quarters), part, side, LightOf(side));
  }
}
