// The head that a pumpkin head has thrown: it hurts whom it hits, and bursts.
#pragma once

#include "entities/things/ThrowableEntity.h"

class PumpkinHeadHead : public ThrowableEntity {
 public:
  static constexpr EntityType kType{"PumpkinHeadHead", &ThrowableEntity::kType};

  static void AddBody(SceneObject& object);
  const EntityType& Type() const override { return kType; }
  std::string_view Id() const override { return "PumpkinHeadHead"; }
  bool CanBeSaved() const override { return false; }

 protected:
  void OnImpact(const Impact& hit) override;
  float ThrowSpeed() const override { return 3; }
  float Accuracy() const override { return 0.7f; }
  Vector3 LooksAlong() const override { return Motion; }
  void ProcessEntityLighting() override {}
};
