// One layer of a creature (skin, fleece, armour): a mesh whose vertices each follow one bone. Bones are scene objects,
// so heads turn, clips move legs and riders sit on them.
//
//   MeshContent skin;     // vertex k lies in the space of bone skin.bones[k]
//   animal.Add<Body>(std::make_shared<Mesh>(skin), furMaterial, std::vector<Handle<SceneObject>>{trunk, head, leg});
//
// Materials must have the shader Body. What follows a bone that is gone or switched off is not shown.
#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

class Body : public Renderer {
 public:
  static constexpr int kMaxBones = 32;

  // Throws ArgumentError when a vertex follows a bone that is not in the list, or there are too many.
  Body(std::shared_ptr<const Mesh> mesh, std::shared_ptr<Material> material, std::vector<Handle<SceneObject>> bones);

  const std::shared_ptr<const Mesh>& SharedMesh() const { return _mesh; }

  Box Bounds() const override;

 protected:
  int TriangleCount(int list) const override { return _mesh->TriangleCount(list); }
  void Draw(int list, const View& view) const override;

 private:
  std::shared_ptr<const Mesh> _mesh;
  std::vector<Handle<SceneObject>> _bones;
};
