// How blocks become faces. There is one builder for each Shape; it is told of a block and adds its faces:
//
//   void BuildPost(BuiltBlock& post) {
//     for (CubeFace side : kSides) post.AddFace(SideOf(kPost, side), post.block.GetFace(...), side, Vector3i::Zero);
//   }
//
// Builders know neither the light nor where in the section the block stands. They work in the scene, where x runs
// against the map's, round the middle of the cell.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "core/maths/Directions.h"
#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "render/MeshData.h"
#include "render/building/FaceLight.h"
#include "world/Block.h"

// Of a face: lower left, upper left, upper right and lower right corner of its picture, clockwise as one sees it.
using Corners = std::array<Vector3, 4>;

class BuiltBlock {
 public:
  const BlockData cell;
  const Block& block;
  const Neighbours around;

  // The place is that of its cell, as FaceLight counts.
  BuiltBlock(BlockData cell, const Neighbours& around, Vector3i place, MeshData& mesh, std::vector<FaceLight>& lights)
      : cell(cell), block(*cell.Block()), around(around), _place(place), _mesh(mesh), _lights(lights) {}

  // Adds a face that shows a part of the texture. The side it looks to tells its shade. It is lit by the cell at that
  // offset in the map, zero for the block's own.
  void AddFace(const Corners& corners, const Rectangle& part, CubeFace side, Vector3i litBy);
  // The same, seen from behind too.
  void AddLeaf(const Corners& corners, const Rectangle& part, CubeFace side, Vector3i litBy);

 private:
  Vector3i _place;
  MeshData& _mesh;
  std::vector<FaceLight>& _lights;
};

using BlockBuilder = void (*)(BuiltBlock& block);
BlockBuilder FindBlockBuilder(Shape shape);

// ---- What builders share ----

inline constexpr std::array kFaces{CubeFace::Front, CubeFace::Back, CubeFace::Right,
                                   CubeFace::Left,  CubeFace::Top,  CubeFace::Bottom};

// Whether a mask of Block::GetVisibleFaces holds a face.
constexpr bool IsShown(uint8_t faces, CubeFace face) {
  return faces >> static_cast<int>(face) & 1;
}

Corners SideOf(const Box& box, CubeFace side);

// A hair smaller, so that no rounding at the edge of a face shows the next tile.
Rectangle Inside(const Rectangle& part);

// Turned about the vertical axis, by quarters that take +z to +x.
Corners Turned(Corners corners, int quarters);
CubeFace Turned(CubeFace side, int quarters);

// By any angle, about the middle of the cell.
Corners Turned(Corners corners, Quaternion rotation);
