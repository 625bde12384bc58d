// Shows what is written on the signs of a map. It follows them by itself, as they come, go and are written on:
//
//   SceneObject::Create("Signs").Add<SignTexts>(map);
#pragma once

#include <memory>
#include <unordered_map>

#include "core/maths/Vector3i.h"
#include "engine/Handle.h"
#include "engine/scene/Component.h"

class Map;
class SceneObject;
class SignTileEntity;
class TileEntity;

class SignTexts : public Component {
 public:
  explicit SignTexts(Map& map) : _map(map) {}
  void OnCreated() override;

 private:
  void Add(const std::shared_ptr<TileEntity>& tileEntity);
  void Show(const SignTileEntity& sign);
  void Hide(Vector3i position);

  Map& _map;
  std::unordered_map<Vector3i, Handle<SceneObject>> _texts;
};
