/*
 * Draws a mesh with materials tinted for the light it stands in. SetMaterials keeps a pointer to
 * the plain materials, and ShowMaterials gives the renderer the tinted copies that Lit holds for
 * the current level. That runs again when the light changes or the atlas is updated. OnCreated
 * makes the renderer, so it must come before the setters.
 */
#include "entities/models/GeneratedModel.h"

#include <array>
#include <map>
#include <utility>

#include "engine/drawing/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "world/LightComputer.h"

namespace {

// The materials as they look under a light: one set for all bodies that stand in it.
const AtlasResources::Materials& Lit(const AtlasResources::Materials& materials, int level) {
  using ByLight = std::array<AtlasResources::Materials, LightComputer::MAX_LIGHT + 1>;
  // Kept until the program ends and keyed by the address of the list, not by what is in it.
  static auto& lit = *new std::map<const AtlasResources::Materials*, ByLight>;
  // The index is not checked: level must be from 0 to MAX_LIGHT.
  AtlasResources::Materials& copies = lit[&materials][static_cast<size_t>(level)];
  copies.resize(materials.size());
  for (size_t i = 0; i < materials.size(); ++i) {
    // A copy is made once and then overwritten in place, so whoever holds it sees the new texture
    // and colour.
    if (!copies[i]) copies[i] = std::make_shared<Material>();
    *copies[i] = *materials[i];  // the texture may be another one by now
    copies[i]->color = LightComputer::LightLevelToColor(level);
  }
  return copies;
}

}  // namespace

GeneratedModel& GeneratedModel::Make(SceneObject& entity) {
  return SceneObject::Create("Model", &entity).Add<GeneratedModel>();
}

void GeneratedModel::OnCreated() {
  _renderer = &Object().Add<MeshRenderer>();
  Listen(AtlasResources::UpdateAtlas, [this] { ShowMaterials(); });
}

void GeneratedModel::SetMesh(std::shared_ptr<const Mesh> mesh, const AtlasResources::Materials& materials) {
  _renderer->SetMesh(std::move(mesh));
  SetMaterials(materials);
}

void GeneratedModel::SetMaterials(const AtlasResources::Materials& materials) {
  _materials = &materials;
  ShowMaterials();
}

void GeneratedModel::SetVisible(bool isVisible) {
  _renderer->SetEnabled(isVisible);
}

void GeneratedModel::ShowLight(Color) {
  // The colour can be ignored: SetLight has stored the level already, and Lit works the colour out
  // from that.
  ShowMaterials();
}

void GeneratedModel::ShowMaterials() {
  // Light or a new atlas may come before the first SetMaterials; then there is nothing to show
  // yet.
  if (_materials) _renderer->SetMaterials(Lit(*_materials, GetLight()));
}
