/*
 * Makes a sign from two boxes, turned together about the middle of the cell by the angle that
 * belongs to the metadata, and lit by the sign's own cell.
 */
#include "render/building/BlockBuilder.h"
#include "render/building/ShapeBuilders.h"
#include "world/blocks/SignBlocks.h"

// A board on a post, turned in 16 steps.
void BuildStandingSign(BuiltBlock& built) {
  static constexpr float kHalfThickness = 0.0416f, kSeam = 0.083f, kTop = 0.583f;
  static constexpr Box kBoard{{-0.5f, kSeam, -kHalfThickness}, {0.5f, kTop, kHalfThickness}};
  static constexpr Box kPost{{-kHalfThickness, -0.5f, -kHalfThickness}, {kHalfThickness, kSeam, kHalfThickness}};
  // The cast checks nothing: the block must be a StandingSignBlock.
  const auto& sign = static_cast<const StandingSignBlock&>(built.block);
  Quaternion rotation = FromEuler({0, sign.GetRotationAngle(built.cell.Data()), 0});

  auto add = [&](const Box& box, CubeFace face, CardinalDirections piece) {
    built.AddFace(Turned(SideOf(box, face), rotation), sign.GetFace(face, piece, 0), face, Vector3i::Zero);
  };
  uint8_t shown = sign.GetVisibleFaces(built.cell, built.around, {});
  for (CubeFace face : kFaces) {
    if (IsShown(shown, face)) add(kBoard, face, CardinalDirections::North);
  }
  // Four sides are enough: the top of the post meets the board at kSeam, and its foot stands on
  // the floor of the cell.
  for (CubeFace face : kFaces) {
    if (face < CubeFace::Top) add(kPost, face, CardinalDirections::Bottom);
  }
}
