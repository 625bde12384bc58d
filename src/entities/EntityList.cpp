/*
 * Makes entities from their ids and links the world's hooks to them. A table, built on first use,
 * joins each id to its type and a function that gives a scene object its body and its entity. Make
 * looks up the row and creates the object; Instantiate then sets its position, while Restore reads
 * a saved record into it and joins it to its chunk. The constructor points the hooks of Entity at
 * this object, and the destructor must take them away again, since they hold `this`.
 */
#include "entities/EntityList.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "core/Nbt.h"
#include "engine/Errors.h"
#include "engine/scene/SceneObject.h"
#include "entities/SceneEntity.h"
#include "entities/mobs/Mob.h"
#include "entities/things/ArrowEntity.h"
#include "entities/things/DroppableItem.h"
#include "entities/things/PumpkinHeadHead.h"
#include "entities/things/ThrownItems.h"
#include "entities/things/TntEntity.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"

namespace {

// A body first, so that the entity finds it when it is created.
template <typename T>
SceneEntity& Make(SceneObject& object) {
  T::AddBody(object);
  return object.Add<T>();
}

std::vector<EntityList::Kind> ListKinds() {
  std::vector<EntityList::Kind> kinds;
  for (const MobKind& mob : MobKind::All()) {
    // The rows refer to the mob kinds without copying them, so those must stay where they are for
    // as long as the table, which is until the program ends.
    const auto make = [&mob](SceneObject& object) -> SceneEntity& { return mob.make(object, mob); };
    kinds.push_back({mob.Id(), *mob.type, make});
  }
  // clang-format off
  kinds.push_back({"Item",            EntityType::DroppableItem, Make<DroppableItem>});
  kinds.push_back({"Egg",             EggEntity::kType,          Make<EggEntity>});
  kinds.push_back({"PumpkinHeadHead", PumpkinHeadHead::kType,    Make<PumpkinHeadHead>});
  kinds.push_back({"Spawner",         MobSpawnerEntity::kType,   Make<MobSpawnerEntity>});
  kinds.push_back({"TntEntity",       TntEntity::kType,          Make<TntEntity>});
  kinds.push_back({"Arrow",           ArrowEntity::kType,        Make<ArrowEntity>});
  // clang-format on
  return kinds;
}

bool IsPlace(Vector3 position) {
  // Floats from 8,388,608 to 16,777,216 lie exactly 1 apart.
  constexpr float kFarthest = 1e7f;   // where a float still tells one block from the next
  // Two heights in this range are less than 40,000 apart; the square of that, 1,600,000,000, is
  // below the 2,147,483,647 where int ends.
  constexpr float kHighest = 20'000;  // the square of a distance to the player still fits an int
  // False for what is no number.
  return std::abs(position.x) < kFarthest && std::abs(position.y) < kHighest && std::abs(position.z) < kFarthest;
}

}  // namespace

// ---- The table ----

std::span<const EntityList::Kind> EntityList::AllEntities() {
  // Built at the first call and never changed, so the pointers that Find returns stay good.
  static const std::vector<Kind> kinds = ListKinds();
  return kinds;
}

const EntityList::Kind* EntityList::Find(std::string_view id) {
  const auto kind = std::ranges::find(AllEntities(), id, &Kind::id);
  return kind == AllEntities().end() ? nullptr : &*kind;
}

const MobKind* EntityList::GetMobPrototypeById(std::string_view id) {
  const auto kind = std::ranges::find(MobKind::All(), id, &MobKind::Id);
  return kind == MobKind::All().end() ? nullptr : &*kind;
}

// ---- The hooks of world/Entity.h ----

EntityList::EntityList() {
  // When this throws, the destructor does not run, so the first list keeps its hooks and its place
  // in _instance.
  if (_instance) throw InvalidOperationError("Duplicate EntityList object!");
  _instance = this;
  Entity::Restore = [this](const NbtCompound& record, Chunk& chunk) { return &Restore(record, chunk); };
  Entity::Shoot = [this](Entity& thrower, const Ray& ray, float speed) {
    auto* arrow = MakeInWorld<ArrowEntity>("Arrow", ray.origin);
    if (!arrow) return;
    arrow->InitialSpeed = speed;
    arrow->Initialize(SceneEntity::Of(thrower), ray);
  };
  Entity::Throw = [this](Entity& thrower, const Ray& ray, const Item& item) {
    // Whatever is not an egg is thrown as a "Spawner". Both rows must make a ThrowableEntity.
    const char* id = item.Id() == BlockSet::Egg ? "Egg" : "Spawner";
    if (auto* thrown = MakeInWorld<ThrowableEntity>(id, ray.origin)) thrown->Initialize(SceneEntity::Of(thrower), ray);
  };
  Entity::Drop = [this](const ItemStack& stack, Vector3 position, bool isDrop) -> Entity* {
    // A stack without an item or with a count of 0 drops nothing and gives null, just like a place
    // beyond the borders.
    auto* item = stack.GetItem() && stack.StackSize() > 0 ? MakeInWorld<DroppableItem>("Item", position) : nullptr;
    if (item) item->Initialize(stack.Copy(), isDrop);
    return item;
  };
  Entity::LightTnt = [this](Vector3i block, int ticks) {
    const Vector3 feet = Vector3i::Map2ScenePosition(block) - Vector3(0, 0.5f, 0);
    if (auto* tnt = MakeInWorld<TntEntity>("TntEntity", feet)) tnt->Activate(ticks);
  };
}

EntityList::~EntityList() {
  Entity::Restore = nullptr;
  Entity::Shoot = nullptr;
  // Calls that come after the list has gone do nothing, and Drop answers null.
  Entity::Throw = [](auto&&...) {};
  Entity::Drop = [](auto&&...) { return nullptr; };
  Entity::LightTnt = [](auto&&...) {};
  _instance = nullptr;
}

// ---- New ones ----

template <typename T>
T* EntityList::MakeInWorld(std::string_view id, Vector3 position) {
  // The cast is not checked: the row for `id` must make a T. Its object is still asked after
  // SetPosition may have destroyed it.
  auto& entity = static_cast<T&>(Instantiate(id, position));
  return entity.Object().IsDestroyed() ? nullptr : &entity;
}

SceneEntity& EntityList::Instantiate(std::string_view id, Vector3 position) {
  SceneEntity& entity = Make(id, position);
  entity.SetPosition(position);
  return entity;
}

SceneEntity& EntityList::Make(std::string_view id, Vector3 position) {
  const Kind* kind = Find(id);
  if (!kind) throw InvalidOperationError("Unknown entity id: " + std::string(id));
  SceneObject& object = SceneObject::Create(std::string(id));
  // Before the row's function runs, so that body and entity are created in their final place.
  object.SetLocalPosition(position);
  SceneEntity& entity = kind->make(object);
  // An entity that is not active after its creation counts as failed, and its object must not stay
  // in the scene.
  if (entity.IsActive()) return entity;
  object.Destroy();
  throw InvalidOperationError(std::string(id) + " could not be created");
}

// It stays with the chunk that kept it until it moves on, also when it stood on the border of one that isn't loaded.
SceneEntity& EntityList::Restore(const NbtCompound& record, Chunk& chunk) {
  const Vector3 position = ToVector3(record.Get<NbtList>("Pos"));
  // Checked before Make, so a record with a broken position creates nothing.
  if (!IsPlace(position)) throw IoError("It is nowhere");
  SceneEntity& entity = Make(record.Get<std::string>("id"), position);
  try {
    entity.Read(record);
  } catch (...) {
    // Read may refuse a record, as LivingEntity does for one without health left. The half-read
    // entity goes, and the caller gets the same error.
    entity.Dispose();
    throw;
  }
  // Only after Read has succeeded, so that the chunk never gets an entity that failed.
  entity.JoinChunk(chunk.shared_from_this());
  return entity;
}
