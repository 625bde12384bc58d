// One layer of a creature (skin, fleece, armour): a mesh whose vertices each follow one bone. Bones are scene objects,
// so clips turn them and riders sit on them.
//
//   MeshContent skin;                       // vertex k lies in the space of bone skin.bones[k]
//   body.Add<Body>(std::make_shared<Mesh>(skin), material, std::vector<Handle<SceneObject>>{trunk, head, leftLeg});
//
// At most 32 bones. What follows a bone that is gone is not shown.
#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

class Body : public Renderer {
 public:
  static constexpr int kMaxBones = 32;

  Body(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, std::vector<Handle<SceneObject>> bones);

  const std::shared_ptr<Mesh>& SharedMesh() const { return _mesh; }
  const std::vector<Handle<SceneObject>>& Bones() const { return _bones; }

  Box Bounds() const override;

 protected:
  void DrawList(int list) const override;
  bool HasList(int list) const override;

 private:
  std::shared_ptr<Mesh> _mesh;
  std::vector<Handle<SceneObject>> _bones;
};
