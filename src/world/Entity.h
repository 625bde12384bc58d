// What the world knows of whatever moves in it: chunks list entities, explosions hurt them, blocks and items make them.
// The real ones derive from this.
//
// Entities live on the main thread. Other threads see only the records that it makes of them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "core/maths/AABB.h"
#include "core/maths/Vector3i.h"
#include "engine/Maths.h"

class Chunk;
class Item;
class ItemStack;
class NbtCompound;

// Entities form a tree of types; a type is one shared object:
//
//   inline constexpr EntityType kCow{"Cow", &EntityType::Mob};
//   if (entity.Type().Is(EntityType::Living)) ...
struct EntityType {
  const char* name;
  const EntityType* base = nullptr;

  constexpr EntityType(const char* name, const EntityType* base = nullptr) : name(name), base(base) {}
  EntityType(const EntityType&) = delete;

  // Whether this is the type or derives from it.
  constexpr bool Is(const EntityType& type) const {
    const EntityType* own = this;
    while (own && own != &type) own = own->base;
    return own;
  }

  static const EntityType Any, Living, Mob, Player, DroppableItem;
};
inline constexpr EntityType EntityType::Any{"Entity"};
inline constexpr EntityType EntityType::Living{"LivingEntity", &EntityType::Any};
inline constexpr EntityType EntityType::Mob{"Mob", &EntityType::Living};
inline constexpr EntityType EntityType::Player{"PlayerEntity", &EntityType::Living};
inline constexpr EntityType EntityType::DroppableItem{"DroppableItem", &EntityType::Any};

class Entity {
 public:
  // ---- How the world makes entities. Who makes them fills these in; until then none are made ----
  // Brings back what Record kept, in the chunk that kept it. A bad record throws, and only that entity is lost.
  static std::function<Entity*(const NbtCompound& record, Chunk& chunk)> Restore;
  // Lets an arrow fly along a ray of the scene.
  static std::function<void(Entity& thrower, const Ray& ray, float speed)> Shoot;
  // The same for an item that was thrown, such as an egg.
  static std::function<void(Entity& thrower, const Ray& ray, const Item& item)> Throw;
  // Lets items lie at a point of the scene; whether the player threw them there. None when nothing was made.
  static std::function<Entity*(const ItemStack& stack, Vector3 position, bool isDrop)> Drop;
  // Lights TNT in a cell of the map, to explode after so many ticks.
  static std::function<void(Vector3i block, int ticks)> LightTnt;

  // ---- What it is ----
  virtual ~Entity() = default;
  virtual const EntityType& Type() const = 0;

  virtual Vector3 Position() const = 0;  // the middle of its feet, in the scene
  float Height() const { return BoundingBox.MaxY - BoundingBox.MinY; }

  virtual bool Enabled() const = 0;  // takes part in ticks and queries
  virtual void Enable() = 0;
  virtual void Disable() = 0;

  void AddVelocity(Vector3 velocity) { Motion += velocity; }
  // Whether it was hurt. The source may be none.
  virtual bool DamageEntity(int /*damage*/, Entity* /*source*/) { return false; }
  // The player holds out an item to it: shears to a sheep, a saddle to a horse, a bucket to a cow. Whether it took it.
  virtual bool TakeItem(uint8_t /*itemId*/) { return false; }

  // What is stored of it, or none for what is not stored.
  virtual std::shared_ptr<const NbtCompound> Record() const { return nullptr; }

  // Leaves the world and its chunk for good. May end the object at once.
  virtual void Dispose() = 0;

  AABB BoundingBox;   // in the scene
  Vector3 Motion{0};  // blocks a tick
};
