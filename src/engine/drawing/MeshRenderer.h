// Draws a mesh at its object's place.
//
//   SceneObject& stone = SceneObject::Create("Stone", &world);
//   stone.Add<MeshRenderer>(stoneMesh, stoneMaterial);
#pragma once

#include <memory>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

class MeshRenderer : public Renderer {
 public:
  explicit MeshRenderer(std::shared_ptr<const Mesh> mesh = nullptr, std::shared_ptr<Material> material = nullptr);

  const std::shared_ptr<const Mesh>& SharedMesh() const { return _mesh; }
  void SetMesh(std::shared_ptr<const Mesh> mesh);
  // A mesh that only this renderer draws, for writing into it: a copy of the shared one, made on the first call.
  Mesh& OwnMesh();

  Box Bounds() const override;

 protected:
  int TriangleCount(int list) const override { return _mesh ? _mesh->TriangleCount(list) : 0; }
  void Draw(int list, const View& view) const override;

 private:
  std::shared_ptr<const Mesh> _mesh;
  std::shared_ptr<Mesh> _ownMesh;
};
