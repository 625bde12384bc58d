// What flies: an arrow, a thrown egg. On each tick it looks whether a block or a creature lies on its way; what it does
// to them is up to its kind. Blocks don't hold it up otherwise, and its thrower is safe from it at first.
//
//   Entity::Throw(player, ray, egg);    // or Shoot, for arrows
//
//   auto& head = static_cast<ThrowableEntity&>(EntityList::Instance()->Instantiate("PumpkinHeadHead", ray.origin));
//   head.Initialize(pumpkinHead, ray);
#pragma once

#include <optional>

#include "engine/Event.h"
#include "entities/SceneEntity.h"

class ThrowableEntity : public SceneEntity {
 public:
  static constexpr EntityType kType{"ThrowableEntity", &EntityType::Any};

  ThrowableEntity();

  // Right after it was made: it flies off along the ray.
  void Initialize(SceneEntity& thrower, const Ray& ray);
  // The player when nobody is known, as after loading; none while there is no player.
  SceneEntity* Thrower() const;

  Event<> ImpactAction;  // it has hit something

  void OnEntityUpdate() override;
  void OnFrame() override;

 protected:
  struct Impact {
    Vector3 point;  // in the scene: where the creature stands, or the middle of the free cell before the block
    SceneEntity* entity = nullptr;
  };
  virtual void OnImpact(const Impact& hit) = 0;

  virtual float ThrowSpeed() const { return 1.5f; }  // blocks a tick
  virtual float Accuracy() const { return 1; }       // how far it strays: 0 not at all
  virtual Vector3 LooksAlong() const = 0;            // the way that its body faces

 private:
  std::optional<Impact> FindImpact() const;
  SceneEntity* FindEntity(Vector3 from, Vector3 to) const;
  void ShowBody();

  Handle<SceneEntity> _thrower;
  Vector3 _start{0};  // where it was thrown
  int _ticksInAir = 0;
};
