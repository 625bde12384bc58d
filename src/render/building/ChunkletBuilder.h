// Turns the blocks of a chunklet (a section of a chunk) into triangles. Any thread may build, several at once; a build
// reads the world as it is at that moment and changes nothing in it. When only light has changed, the mesh stays and
// gets new colours:
//
//   BuiltChunklet built = build.OnlyLight() ? ChunkletBuilder::BuildLight(chunklet, view.lights)     // a worker
//                                           : ChunkletBuilder::Build(chunklet);
//
//   if (!chunklet.FinishBuild(build, built.IsEmpty())) return;                                       // the main thread
//   built.mesh->ToMesh(view.mesh);
//   view.lights = built.lights;
//   if (built.skyLightOffset != LightComputer::SkyLightOffset()) chunklet.SetLightDirty();
//
// Vertices are counted from the section's corner block, in the scene, where x runs the other way: the mesh of section
// (x, y, z) belongs at (-16 x, 16 y, 16 z).
#pragma once

#include "render/MeshData.h"
#include "render/building/FaceLight.h"

class Chunklet;

struct BuiltChunklet {
  MeshDataPtr mesh;
  FaceLights lights;       // of the faces of the mesh, for BuildLight
  int skyLightOffset = 0;  // the time of day that the colours show

  bool IsEmpty() const { return mesh->IsEmpty(); }
};

namespace ChunkletBuilder {

// Of all sections together: a small file may hold nothing but fence gates, which would take gigabytes. New land and the
// premade maps have less than a tenth of it in view.
inline constexpr size_t kMostFaces = 2'000'000;

// Without a mesh when there are so many faces already: the section is to stay as it looks.
BuiltChunklet Build(const Chunklet& chunklet);

// New colours for a mesh that Build has made, with the lights that came with it.
BuiltChunklet BuildLight(const Chunklet& chunklet, FaceLights lights);

}  // namespace ChunkletBuilder
