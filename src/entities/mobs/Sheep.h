// A sheep. It grazes about and looks round.
#pragma once

#include "entities/mobs/Mob.h"

class Sheep : public Mob {
 public:
  static constexpr EntityType kType{"Sheep", &EntityType::Mob};

  static void AddBody(SceneObject& object);
  Sheep() { SetSize(0.9f, 1); }
  const EntityType& Type() const override { return kType; }
  std::string_view Id() const override { return "Sheep"; }
  int MaxHealth() const override { return 7; }
  void OnCreated() override;
};
