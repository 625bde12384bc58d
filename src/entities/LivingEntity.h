// Whatever has health: the player, and mobs, which also think (see Mob.h).
//
//   cow.DamageEntity(3, &wolf);                      // kinds decide what a blow does to them
//   Listen(player.HealthsChanged, [this](int health) { _hearts->Show(health); });
//
// On each tick it thinks, jumps, walks the way that MoveStrafing and MoveForward tell, and pushes others aside.
#pragma once

#include <vector>

#include "engine/Event.h"
#include "engine/Handle.h"
#include "engine/platform/Sound.h"
#include "entities/SceneEntity.h"

class LivingEntity : public SceneEntity {
 public:
  LivingEntity() { SetSize(0.6f, 1.8f); }

  // The player of this device, while there is one. Player sets it; mobs look for it.
  inline static Handle<LivingEntity> LocalPlayer;
  // How much stronger everyone jumps: 2 while the player steers a horse. The player sets it.
  inline static float MaxWalkSpeedMultiplier = 1;
  // The world is still being built, or being left: nobody makes a sound or hurts the player. The game sets it.
  inline static bool IsAttackOnPlayerDisabled = false;

  // ---- Health ----
  virtual int MaxHealth() const = 0;
  int Health() const { return _health; }
  // At most MaxHealth; may fall below 0. Tells HealthsChanged first.
  void SetHealth(int health);
  bool IsDead() const { return _health <= 0; }
  bool IsEntityAlive() const { return _health > 0; }
  Event<int> HealthsChanged;  // with the new health, while Health still answers the old one

  // Who hurt it last, for 100 ticks.
  LivingEntity* RevengeTarget() const { return _revengeTarget.Get(); }
  void SetRevengeTarget(LivingEntity* target);

  bool CanBePushed() const override { return IsEntityAlive(); }
  bool CanBeCollidedWith() const override { return IsEntityAlive(); }
  bool CanBeSaved() const override { return IsEntityAlive(); }

  // ---- Steering, from one tick to the next ----
  float MoveStrafing = 0, MoveForward = 0;  // ahead and to the left, -1 to 1
  virtual void SetStrafingAndForward(float ahead, float left);
  bool IsJumping = false;   // jumps as soon as it can, or swims up
  bool IsMoveDown = false;  // sinks; only while flying

  virtual bool IsOnLadder() const;

  // ---- Its body ----
  Handle<SceneObject> Head;  // turns by itself; none where the body has none
  // Unless it makes a sound already, or sounds are off.
  void PlaySound(const SoundClip* clip);

  // ---- For kinds to extend ----
  virtual void OnLivingUpdate();  // on each tick: the whole of the above
  virtual void MoveEntityWithHeading(float ahead, float left);
  virtual void Jump();
  virtual float LandMovementFactor() const { return 0.1f; }
  virtual int SafeFallingBlockCount() const { return 3; }  // falls that far without harm
  virtual bool IsAfraidOfSunlight() const { return false; }
  void ApplyEntityCollision(Entity& other) override;
  void Fall(float distance) override;

  void Write(NbtCompound& record) const override;
  void Read(const NbtCompound& record) override;
  void OnEntityUpdate() override;
  void OnCreated() override;  // an ArgumentError for a kind whose MaxHealth is not positive

 protected:
  virtual void UpdateAiTasks() {}    // mobs think here, but not in rooms
  float JumpMovementFactor = 0.02f;  // how well it steers in the air

 private:
  void Swim(float ahead, float left, float drag);
  void Walk(float ahead, float left);
  float Friction() const;
  void Collide();
  void SufferFromSun();

  static constexpr float kJumpSpeed = 0.42f;  // blocks a tick

  int _health = 0;
  int _jumpTicks = 0;  // until the next jump
  Handle<LivingEntity> _revengeTarget;
  int _revengeTimer = 0;
  int64_t _lastSunLightDamage = 0;
  SoundSource _voice;
};
