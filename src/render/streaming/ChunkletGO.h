// Draws one chunklet, a section of the world. ChunkletViews keeps them in a pool, each with its mesh.
#pragma once

#include <memory>

#include "core/containers/PoolBase.h"
#include "engine/drawing/MeshRenderer.h"
#include "render/building/FaceLight.h"
#include "world/Chunklet.h"

class ChunkletGO : public MeshRenderer, public IPoolable {
 public:
  static ChunkletGO& Make(SceneObject& parent);

  // Moves to the section's place.
  void SetChunklet(std::shared_ptr<::Chunklet> chunklet);
  const std::shared_ptr<::Chunklet>& Chunklet() const { return _chunklet; }

  FaceLights lights;  // of the mesh, for new colours

  void OnGetFromPool() override;
  void OnPutToPool() override;

 private:
  std::shared_ptr<::Chunklet> _chunklet;  // none in the pool
};
