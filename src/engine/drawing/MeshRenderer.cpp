#include "engine/drawing/MeshRenderer.h"

#include "engine/drawing/SceneDrawing.h"
#include "engine/scene/SceneObject.h"

MeshRenderer::MeshRenderer(std::shared_ptr<const Mesh> mesh, std::shared_ptr<Material> material)
    : _mesh(std::move(mesh)) {
  if (material) SetMaterial(std::move(material));
}

void MeshRenderer::SetMesh(std::shared_ptr<const Mesh> mesh) {
  _mesh = std::move(mesh);
  _ownMesh = nullptr;
}

Mesh& MeshRenderer::OwnMesh() {
  if (!_ownMesh) {
    _ownMesh = _mesh ? std::make_shared<Mesh>(_mesh->Content()) : std::make_shared<Mesh>();
    _mesh = _ownMesh;
  }
  return *_ownMesh;
}

Box MeshRenderer::Bounds() const {
  return _mesh ? Moved(_mesh->Bounds(), Object().LocalToWorld()) : kEmptyBox;
}

void MeshRenderer::Draw(int list, const View& view) const {
  SceneDrawing::SetPlace(Object().LocalToWorld(), view);
  _mesh->Draw(list);
}
