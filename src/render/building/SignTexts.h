// Shows what is written on the signs of a map that are near enough to be read. It follows them and the viewer by
// itself:
//
//   SceneObject::Create("Signs").Add<SignTexts>(map, head);
#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/Handle.h"
#include "engine/scene/Component.h"

class Map;
class SceneObject;
class SignTileEntity;
class TileEntity;

class SignTexts : public Component {
 public:
  SignTexts(Map& map, SceneObject& viewer) : _map(map), _viewer(viewer) {}
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  using Texts = std::unordered_map<Vector3i, Handle<SceneObject>>;  // children, by the place of their sign
  std::vector<std::shared_ptr<TileEntity>> FindNearest() const;
  void Show(const SignTileEntity& sign);
  void Hide(Vector3i position);

  Map& _map;
  Handle<SceneObject> _viewer;
  std::optional<Vector3i> _place;  // of the viewer when the signs were last looked for; none when they are to be
  Texts _texts;
};
