/*
 * Builds blocks that are a single box, and ladders as a box without its left and right sides.
 * AddBox makes the box as it faces north, then turns corners and side names by the quarters of the
 * block's direction, while a function passed in tells what part of the texture each face shows.
 */
#include "render/building/BlockBuilder.h"
#include "render/building/ShapeBuilders.h"

namespace {

int QuartersTo(CardinalDirections direction) {
  switch (direction) {
    case CardinalDirections::South:
      return 2;
    case CardinalDirections::East:
      return 1;
    case CardinalDirections::West:
      return 3;
    default:
      return 0;
  }
}

Rectangle PartOf(const BuiltBlock& built, CubeFace face) {
  return built.block.GetFace(face, CardinalDirections::North, built.cell.Data());
}

void AddBox(BuiltBlock& built, Rectangle (*partOf)(const BuiltBlock& built, CubeFace face)) {
  const Block& block = built.block;
  uint8_t shown = block.GetVisibleFaces(built.cell, built.around);
  int quarters = QuartersTo(block.GetDirection(built.cell.Data()));

  // As it stands when it looks north: the metadata that says so is 0 in all kinds.
  Vector3 middle = block.GetCenterOffset(BlockData()), half = block.GetSize(BlockData()) * 0.5f;
  Box box{middle - half, middle + half};

  for (CubeFace face : kFaces) {
    if (!IsShown(shown, face)) continue;
    Rectangle part = partOf(built, face);
    // A part without width leaves the face out, as the ladder asks for its edges.
    if (part.width == 0) continue;
    // Visibility and texture go by the unturned face, shade and light by where it looks
    // afterwards: for West, Front becomes Left.
    CubeFace side = Turned(face, quarters);
    built.AddFace(Turned(SideOf(box, face), quarters), part, side, block.GetAlphaCoords(side));
  }
}

}  // namespace

void BuildBox(BuiltBlock& built) {
  AddBox(built, PartOf);
}

// Flat: its thin sides would only be a blur of rungs.
void BuildLadder(BuiltBlock& ladder) {
  AddBox(ladder, [](const BuiltBlock& built, CubeFace face) {
    bool isEdge = face == CubeFace::Right || face == CubeFace::Left;
    return isEdge ? Rectangle() : PartOf(built, face);
  });
}
