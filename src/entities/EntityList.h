// The registry of all kinds of entities: one component of the game's scene. It makes new entities by their id, and
// brings back those that chunks kept.
//
//   SceneObject::Create("EntityList").Add<EntityList>();          // before the first chunk is in the window
//   SceneEntity& cow = EntityList::Instance()->Instantiate("Cow", {0.5f, 64, 7});
//
// While it lives, the world's Entity::Restore, Shoot, Throw, Drop and LightTnt go through it. For a new kind, add a row
// to the table in mobs/MobKinds.cpp or, for a thing, in EntityList.cpp.
#pragma once

#include <functional>
#include <span>
#include <string_view>

#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "world/Entity.h"

struct MobKind;
class SceneEntity;

class EntityList : public Component {
 public:
  // A second one beside the first is an InvalidOperationError.
  EntityList();
  ~EntityList() override;
  static EntityList* Instance() { return _instance; }  // none in the menu

  struct Kind {
    std::string_view id;
    const EntityType& type;
    // Gives an object that stands in its place a body and its life.
    std::function<SceneEntity&(SceneObject& object)> make;
  };
  static std::span<const Kind> AllEntities();  // in the order of the registry: mobs first
  static const Kind* Find(std::string_view id);
  static const MobKind* GetMobPrototypeById(std::string_view id);  // none for items and the like

  // A new entity at a point of the scene, in the chunk under it; beyond the borders of the world it is gone at once. An
  // unknown id is an InvalidOperationError.
  SceneEntity& Instantiate(std::string_view id, Vector3 position);

 private:
  template <typename T>
  T* MakeInWorld(std::string_view id, Vector3 position);  // none beyond its borders
  SceneEntity& Make(std::string_view id, Vector3 position);
  SceneEntity& Restore(const NbtCompound& record, Chunk& chunk);

  inline static EntityList* _instance = nullptr;
};
