// Draws a mesh at its object's place.
//
//   SceneObject& stone = SceneObject::Create("Stone", &world);
//   stone.Add<MeshRenderer>(stoneMesh, stoneMaterial);
#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

class MeshRenderer : public Renderer {
 public:
  MeshRenderer() = default;
  explicit MeshRenderer(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material = nullptr);

  const std::shared_ptr<Mesh>& SharedMesh() const { return _mesh; }
  void SetMesh(std::shared_ptr<Mesh> mesh);
  // A mesh that only this renderer draws, so it may be written to: a copy of the shared one, made on the first call.
  Mesh& OwnMesh();

  Box Bounds() const override;

 protected:
  void DrawList(int list) const override;
  bool HasList(int list) const override;

 private:
  std::shared_ptr<Mesh> _mesh;
  bool _owned = false;
};
