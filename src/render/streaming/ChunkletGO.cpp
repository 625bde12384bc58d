/*
 * Prepares a pooled renderer for one section after another; SetChunklet follows OnGetFromPool, and
 * OnPutToPool lets go of the section.
 */
#include "render/streaming/ChunkletGO.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "render/AtlasResources.h"
#include "render/MeshData.h"

ChunkletGO& ChunkletGO::Make(SceneObject& parent) {
  auto& made = SceneObject::Create("Chunklet", &parent).Add<ChunkletGO>();
  made.SetMaterials(AtlasResources::GetBlockMaterials());
  return made;
}

void ChunkletGO::SetChunklet(std::shared_ptr<::Chunklet> chunklet) {
  _chunklet = std::move(chunklet);
  Object().SetLocalPosition(Vector3i::Map2ScenePosition(_chunklet->Position() * 16));
}

void ChunkletGO::OnGetFromPool() {
  Object().SetActive(true);
}

void ChunkletGO::OnPutToPool() {
  Object().SetActive(false);
  // A mesh of ordinary size is kept for the next section, while a very large one would hold its
  // memory in the pool.
  if (OwnMesh().VertexCount() > MeshData::kMostKept) SetMesh(nullptr);
  _chunklet = nullptr;
  lights = nullptr;
}
