// A block of TNT that was lit: it falls, blinks, swells and explodes, which lights the TNT nearby.
//
//   Entity::LightTnt(block, TntEntity::DefaultExplosionTicks);
#pragma once

#include "engine/platform/Sound.h"
#include "entities/SceneEntity.h"

class GeneratedModel;

class TntEntity : public SceneEntity {
 public:
  static constexpr int DefaultExplosionTicks = 80;  // lit by the player

  static void AddBody(SceneObject& object);
  TntEntity() { SetSize(1, 1); }
  static constexpr EntityType kType{"TntEntity", &EntityType::Any};
  const EntityType& Type() const override { return kType; }
  std::string_view Id() const override { return "TntEntity"; }

  // Burns from now on, and explodes one tick after so many.
  void Activate(int ticks);
  int TicksToExplosion() const { return _ticksToExplosion; }

  void OnEntityUpdate() override;
  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  static Routine Blink(GeneratedModel& model);
  void Explode();
  void PlaySound(const char* clip, bool isLoop);

  int _ticksToExplosion = 0;
  bool _isActive = false;
  SoundSource _voice;
};
