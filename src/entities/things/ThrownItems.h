// Items that the player throws: an egg, which may hold a chicken, and a spawner, which always makes a sheep. They only
// startle whom they hit.
//
//   Entity::Throw(player, ray, ItemSet::Get(BlockSet::Egg));
#pragma once

#include "entities/things/ThrowableEntity.h"

class ThrownItem : public ThrowableEntity {
 protected:
  static void AddBody(SceneObject& object, uint8_t itemId);
  void OnImpact(const Impact& hit) override;
  virtual void Break(Vector3 point) = 0;
  Vector3 LooksAlong() const override;  // towards the player's eye, since a flat thing cannot be seen from its edge
};

class EggEntity : public ThrownItem {
 public:
  static constexpr EntityType kType{"EggEntity", &ThrowableEntity::kType};

  static void AddBody(SceneObject& object);
  const EntityType& Type() const override { return kType; }
  std::string_view Id() const override { return "Egg"; }

 protected:
  void Break(Vector3 point) override;
};

class MobSpawnerEntity : public ThrownItem {
 public:
  static constexpr EntityType kType{"MobSpawnerEntity", &ThrowableEntity::kType};

  static void AddBody(SceneObject& object);
  const EntityType& Type() const override { return kType; }
  std::string_view Id() const override { return "Spawner"; }

 protected:
  void Break(Vector3 point) override;
};
