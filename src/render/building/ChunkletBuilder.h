// Turns the blocks of a section into triangles. Any thread may build, several at once; a build reads the world as it is
// at that moment and changes nothing in it.
//
//   BuiltChunklet built = ChunkletBuilder::Build(*dirty.chunklet, dirty.build.OnlyLight());   // a worker
//
//   if (!chunklet.FinishBuild(build, built.IsEmpty(), {})) return;                            // the main thread
//   if (!built.mesh->ToMesh(mesh)) chunklet.SetDirty();                     // colours that fit no more
//   if (built.skyLightOffset != LightComputer::SkyLightOffset()) chunklet.SetLightDirty();
//
// Vertices are counted from the section's corner block, in the scene, where x runs the other way: the mesh of section
// (x, y, z) belongs at (-16 x, 16 y, 16 z).
#pragma once

#include "render/MeshData.h"

class Chunklet;

struct BuiltChunklet {
  MeshDataPtr mesh;
  int skyLightOffset = 0;  // the time of day that its colours show

  bool IsEmpty() const { return mesh->IsEmpty(); }
};

namespace ChunkletBuilder {

// With onlyLight, new colours for the mesh that is there.
BuiltChunklet Build(const Chunklet& chunklet, bool onlyLight);

}  // namespace ChunkletBuilder
