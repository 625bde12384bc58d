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

}  // namespace

void BuildBox(BuiltBlock& built) {
  const Block& block = built.block;
  int metadata = built.cell.Data();
  uint8_t shown = block.GetVisibleFaces(built.cell, built.around);
  int quarters = QuartersTo(block.GetDirection(metadata));

  // As it stands when it looks north: the metadata that says so is 0 in all kinds.
  Vector3 middle = block.GetCenterOffset(BlockData()), half = block.GetSize(BlockData()) * 0.5f;
  Box box{middle - half, middle + half};

  for (CubeFace face : kFaces) {
    Rectangle part = block.GetFace(face, CardinalDirections::North, metadata);
    bool isShown = IsShown(shown, face) && part.width != 0;
    if (!isShown) continue;
    CubeFace side = Turned(face, quarters);
    built.AddFace(Turned(SideOf(box, face), quarters), part, side, block.GetAlphaCoords(side));
  }
}
