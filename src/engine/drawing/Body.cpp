/*
 * Draws and bounds a mesh by the present places of its bones, which both methods look up anew
 * through PlaceOf.
 */
#include "engine/drawing/Body.h"

#include <algorithm>
#include <array>

#include "engine/Errors.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/scene/SceneObject.h"

namespace {

const Matrix4* PlaceOf(const Handle<SceneObject>& bone) {
  const SceneObject* object = bone.Get();
  return object && object->IsActive() ? &object->LocalToWorld() : nullptr;
}

}  // namespace

Body::Body(std::shared_ptr<const Mesh> mesh, std::shared_ptr<Material> material, std::vector<Handle<SceneObject>> bones)
    : _mesh(std::move(mesh)), _bones(std::move(bones)) {
  // Draw relies on this limit: its array has room for kMaxBones places.
  if (_bones.size() > kMaxBones) throw ArgumentError("bones", "A body has at most 32 bones");
  if (_mesh->BoneBounds().size() > _bones.size())
    throw ArgumentError("mesh", "A vertex follows a bone that is missing");
  SetMaterial(std::move(material));
}

Box Body::Bounds() const {
  Box bounds = kEmptyBox;
  for (size_t i = 0; i < std::min(_bones.size(), _mesh->BoneBounds().size()); i++) {
    // An empty box changes nothing here, and with no bone left the result stays empty.
    if (const Matrix4* place = PlaceOf(_bones[i])) Include(bounds, Moved(_mesh->BoneBounds()[i], *place));
  }
  return bounds;
}

void Body::Draw(int list, const View& view) const {
  // Left unset past the last bone, so the span must not reach further. A null place stands for a
  // bone that is gone or switched off.
  std::array<const Matrix4*, kMaxBones> places;
  for (size_t i = 0; i < _bones.size(); i++) places[i] = PlaceOf(_bones[i]);
  SceneDrawing::SetPlaces(std::span(places.data(), _bones.size()), view);
  _mesh->Draw(list);
}
