#include "engine/drawing/Renderer.h"

#include "engine/drawing/SceneDrawing.h"
#include "engine/interface/InterfaceTree.h"

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials) {
  _materials = std::move(materials);
  _ownMaterials = 0;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material) {
  _materials.clear();
  _materials.push_back(std::move(material));
  _ownMaterials = 0;
}

Material& Renderer::OwnMaterial(size_t i) {
  if (i >= _materials.size()) _materials.resize(i + 1);
  auto& material = _materials[i];
  if (uint32_t bit = 1u << i; !(_ownMaterials & bit)) {
    material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
    _ownMaterials |= bit;
  }
  return *material;
}

void Renderer::OnCreated() {
  InterfaceTree::ComponentsChanged();
}
void Renderer::OnEnabled() {
  SceneDrawing::Add(*this);
}

void Renderer::OnDisabled() {
  SceneDrawing::Remove(*this);
  _seenInFrame = _inLayout = 0;
  if (!_isInView) return;
  _isInView = false;
  InViewChanged.Raise(false);
}
