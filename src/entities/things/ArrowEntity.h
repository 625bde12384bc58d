// An arrow that was shot: it flies exactly where the archer aimed, hurts whom it hits, and is gone.
//
//   Entity::Shoot(player, ray, 1);    // from a bow that was fully drawn
#pragma once

#include "entities/things/ThrowableEntity.h"

class ArrowEntity : public ThrowableEntity {
 public:
  static constexpr EntityType kType{"ArrowEntity", &ThrowableEntity::kType};

  static void AddBody(SceneObject& object);
  ArrowEntity() { SetSize(0.5f, 0.5f); }
  const EntityType& Type() const override { return kType; }
  std::string_view Id() const override { return "Arrow"; }

  float InitialSpeed = 0;  // how far the bow was drawn, up to 1; set before Initialize

  bool CanBeSaved() const override { return false; }

 protected:
  void OnImpact(const Impact& hit) override;
  float ThrowSpeed() const override { return InitialSpeed + 0.5f; }
  float Accuracy() const override { return 0; }
  Vector3 LooksAlong() const override { return Motion; }
};
