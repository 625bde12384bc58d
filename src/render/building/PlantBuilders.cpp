#include "render/building/BlockBuilder.h"
#include "render/building/ShapeBuilders.h"

namespace {

// Two leaves that cross in the middle of the cell.
constexpr Corners kCross[] = {
    {{{0.5f, -0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}, {-0.5f, 0.5f, -0.5f}, {-0.5f, -0.5f, -0.5f}}},
    {{{0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, -0.5f}, {-0.5f, 0.5f, 0.5f}, {-0.5f, -0.5f, 0.5f}}},
};

Rectangle FaceOf(const BuiltBlock& plant) {
  return plant.block.GetFace(CubeFace::Front, CardinalDirections::North, plant.cell.Data());
}

}  // namespace

void BuildCross(BuiltBlock& plant) {
  for (const Corners& leaf : kCross) plant.AddLeaf(leaf, FaceOf(plant), CubeFace::Top, Vector3i::Zero);
}

// On a wall it leans away, with its foot at the wall.
void BuildTorch(BuiltBlock& torch) {
  static constexpr Vector3 kLeans[] = {{0, 0, 0}, {0, 0, -30}, {0, 0, 30}, {30, 0, 0}, {-30, 0, 0}};
  int metadata = torch.cell.Data();
  Quaternion lean = FromEuler(kLeans[metadata <= 4 ? metadata : 0]);
  Vector3 foot = torch.block.GetCenterOffset(torch.cell) * Vector3(1, 0, 1);

  for (const Corners& leaf : kCross) {
    Corners corners = Turned(leaf, lean);
    for (Vector3& corner : corners) corner += foot;
    torch.AddLeaf(corners, FaceOf(torch), CubeFace::Top, Vector3i::Zero);
  }
}

// Rows of a field: four upright faces, a quarter of a cell from its middle.
void BuildGrid(BuiltBlock& crop) {
  for (int quarters : {0, 2, 1, 3}) {
    static constexpr Box kRow{{-0.45f, -0.45f, 0}, {0.45f, 0.45f, 0.25f}};
    Corners corners = Turned(SideOf(kRow, CubeFace::Front), quarters);
    crop.AddFace(corners, FaceOf(crop), Turned(CubeFace::Front, quarters), Vector3i::Zero);
  }
}
