/*
 * Turns the corners and texture parts that shape builders hand over into mesh faces, and records
 * one FaceLight for each. SideOf cuts a side out of a box, the Turned functions rotate corners and
 * side names alike, and FindBlockBuilder picks the builder by the number of the shape. Faces and
 * lights must grow in step, because the colours are later filled in four at a time by the index of
 * the light.
 */
#include "render/building/BlockBuilder.h"

#include <algorithm>
#include <cmath>

#include "render/building/ShapeBuilders.h"

// ---- Faces ----

void BuiltBlock::AddFace(const Corners& corners, const Rectangle& part, CubeFace side, Vector3i litBy) {
  // Places count from 1 within the section, and x is turned round for the scene: place (3, 5, 2)
  // has its middle at (-2, 4, 1).
  Vector3 middle(Vector3i(1 - _place.x, _place.y - 1, _place.z - 1));
  _mesh.AddFace({middle + corners[0], middle + corners[1], middle + corners[2], middle + corners[3]}, Inside(part), {},
                static_cast<int>(block.AtlasId()));
  _lights.push_back(FaceLight::Of(_place + litBy, side));
}

void BuiltBlock::AddLeaf(const Corners& corners, const Rectangle& part, CubeFace side, Vector3i litBy) {
  AddFace(corners, part, side, litBy);
  // The four vertices that AddFace has just appended. The back uses them again in reverse order,
  // so it needs no vertices and no light of its own.
  auto first = static_cast<uint32_t>(_mesh.positions.size() - 4);
  auto& triangles = _mesh.triangles[static_cast<size_t>(block.AtlasId())];
  triangles.insert(triangles.end(), {first, first + 2, first + 1, first, first + 3, first + 2});
}

Corners SideOf(const Box& box, CubeFace side) {
  // Where the corners of each side lie: 0 at the least x, y and z of the box, 1 at the greatest.
  static constexpr uint8_t kPlaces[6][4][3] = {
      {{1, 0, 1}, {1, 1, 1}, {0, 1, 1}, {0, 0, 1}},  // Front
      {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}},  // Back
      {{1, 0, 0}, {1, 1, 0}, {1, 1, 1}, {1, 0, 1}},  // Right
      {{0, 0, 1}, {0, 1, 1}, {0, 1, 0}, {0, 0, 0}},  // Left
      {{0, 1, 0}, {0, 1, 1}, {1, 1, 1}, {1, 1, 0}},  // Top
      {{1, 0, 0}, {1, 0, 1}, {0, 0, 1}, {0, 0, 0}},  // Bottom
  };
  const Vector3 ends[] = {box.min, box.max};
  Corners corners;
  for (size_t i = 0; i < corners.size(); ++i) {
    const auto& place = kPlaces[static_cast<size_t>(side)][i];
    // Each axis picks its end separately: {1, 0, 1} in a box from -0.5 to 0.5 gives (0.5, -0.5,
    // 0.5).
    corners[i] = {ends[place[0]].x, ends[place[1]].y, ends[place[2]].z};
  }
  return corners;
}

Rectangle Inside(const Rectangle& part) {
  constexpr float kHair = 1.0f / (512 * 64);
  // A mirrored part has a negative width or height; the hair takes its sign, so that the part
  // still shrinks at both ends.
  float x = std::copysign(kHair, part.width), y = std::copysign(kHair, part.height);
  return {part.x + x, part.y + y, part.width - 2 * x, part.height - 2 * y};
}

Corners Turned(Corners corners, int quarters) {
  // The mask folds negative quarters too: -1 becomes 3.
  for (int turn = quarters & 3; turn > 0; --turn) {
    for (Vector3& corner : corners) corner = {corner.z, corner.y, -corner.x};
  }
  return corners;
}

CubeFace Turned(CubeFace side, int quarters) {
  using enum CubeFace;
  // One quarter leads to the next entry, and from Left back to Front. Top and Bottom are not in
  // the list and stay as they are.
  static constexpr std::array kRound{Front, Right, Back, Left};
  auto place = std::find(kRound.begin(), kRound.end(), side);
  return place == kRound.end() ? side : kRound[static_cast<size_t>(place - kRound.begin() + quarters) & 3];
}

Corners Turned(Corners corners, Quaternion rotation) {
  for (Vector3& corner : corners) corner = rotation * corner;
  return corners;
}

// ---- The table ----

BlockBuilder FindBlockBuilder(Shape shape) {
  // clang-format off
  static constexpr BlockBuilder kBuilders[] = {
      /* Cube            */ BuildBox,
      /* DirectionalCube */ BuildBox,
      /* Cross           */ BuildCross,
      /* Grid            */ BuildGrid,
      /* Torch           */ BuildTorch,
      /* Ladder          */ BuildLadder,
      /* Fence           */ BuildFence,
      /* FenceGate       */ BuildFenceGate,
      /* Door            */ BuildDoor,
      /* TrapDoor        */ BuildTrapDoor,
      /* Bed             */ BuildBed,
      /* StandingSign    */ BuildStandingSign,
      /* WallSign        */ BuildBox,
  };
  // clang-format on
  return kBuilders[static_cast<size_t>(shape)];
}
