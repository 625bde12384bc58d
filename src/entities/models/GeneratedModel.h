// The body of what lies on the ground or flies: the mesh of an item or a block, shared by all that look alike. It plays
// no movements.
//
//   GeneratedModel& model = GeneratedModel::Make(object);
//   model.SetMesh(ItemModels::GetDrop(item, metadata), ItemModels::GetMaterials(item));
#pragma once

#include <memory>

#include "engine/drawing/Mesh.h"
#include "entities/models/ModelBase.h"
#include "render/AtlasResources.h"

class MeshRenderer;

class GeneratedModel : public ModelBase {
 public:
  // On a new child of an entity's object.
  static GeneratedModel& Make(SceneObject& entity);

  void SetMesh(std::shared_ptr<const Mesh> mesh, const AtlasResources::Materials& materials);
  // The materials must outlive it.
  void SetMaterials(const AtlasResources::Materials& materials);
  void SetVisible(bool isVisible);

  void OnCreated() override;

 private:
  void ShowLight(Color color) override;
  void ShowMaterials();

  MeshRenderer* _renderer = nullptr;  // on the same object
  const AtlasResources::Materials* _materials = nullptr;
};
