// What builders make on any thread, and the main thread turns into a mesh: either whole, or only new colours for the
// vertices that the last whole one had, in the same order.
//
//   MeshDataPtr data = MeshData::Create();    // goes back to its pool by itself, with its memory
//   ... builders fill it ...
//   if (!data->ToMesh(mesh)) build it anew;   // main thread
//
// List i of its triangles is drawn with material i of AtlasResources::GetBlockMaterials.
#pragma once

#include <memory>

#include "engine/Maths.h"
#include "engine/drawing/Mesh.h"

struct MeshData : MeshContent {
  static constexpr int kMostKept = 50'000;  // vertices: few sections have more, and then their memory goes back

  struct PutBack {
    void operator()(MeshData* data) const;
  };
  static std::unique_ptr<MeshData, PutBack> Create();

  bool IsEmpty() const { return colors.empty(); }

  // False when it holds colours for another number of vertices than the mesh has: the mesh then stays as it was.
  bool ToMesh(Mesh& mesh) const;

  void Rotate(Quaternion rotation);
  void Translate(Vector3 way);
};

using MeshDataPtr = std::unique_ptr<MeshData, MeshData::PutBack>;
