// A living entity that thinks. Its kind gives it tasks; on each tick they choose what it does, its navigation leads it
// there, and its legs walk.
//
//   Cow::Cow() { ... }
//   void Cow::OnCreated() {
//     Mob::OnCreated();
//     Tasks().AddTask(5, std::make_unique<EntityAiWander>(*this, MoveSpeed));
//   }
#pragma once

#include <vector>

#include "entities/LivingEntity.h"
#include "entities/ai/EntityAITasks.h"
#include "entities/ai/EntitySenses.h"
#include "entities/ai/MoveEntityHelper.h"
#include "entities/ai/PathNavigate.h"
#include "entities/models/ModelAnimation.h"

class Mob : public LivingEntity {
 public:
  static constexpr EntityType kHostile{"EntityMob", &EntityType::Mob};  // the base of all monsters

  // ---- Its mind ----
  EntityAITasks& Tasks() { return _tasks; }
  EntityAITasks& TargetTasks() { return _targetTasks; }  // choose whom it attacks; they run first
  ::PathNavigate& PathNavigate() { return _pathNavigate; }
  MoveEntityHelper& MoveHelper() { return _moveHelper; }
  EntitySenses& Senses() { return _senses; }

  LivingEntity* AttackTarget() const { return _attackTarget.Get(); }
  virtual void SetAttackTarget(LivingEntity* target) { _attackTarget = target; }

  // ---- Its body ----
  // Turns it in the next frames, by half a circle a second.
  void Rotate(Vector3 euler);
  bool IsTurning() const { return _isTurning; }
  // Plays one of its idle animations, chosen at random, and returns its seconds.
  float PlayIdleAnimation();
  void PlayIdleSound();
  // On this tick: a hop on land, a stroke in the water.
  void DoJump() { _wantsToJump = true; }
  void Jump() override;

  // ---- What kinds set ----
  float MoveSpeed = 0.7f;
  float SpeedModifier = 1;  // of its walk animation
  std::vector<ModelAnimation> IdleAnimations;
  std::vector<const SoundClip*> IdleSounds;

  // How much it likes to walk to that cell of the map.
  virtual float GetBlockPathWeight(Vector3i /*cell*/) const { return 0; }
  virtual void UpdateAiTick() {}  // on each tick that it thinks

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 protected:
  void UpdateAiTasks() override;

 private:
  void Turn();

  EntityAITasks _tasks, _targetTasks;
  ::PathNavigate _pathNavigate{*this};
  MoveEntityHelper _moveHelper{*this};
  EntitySenses _senses{*this};
  Handle<LivingEntity> _attackTarget;
  bool _wantsToJump = false;
  bool _isTurning = false;
  Vector3 _turnsTo{0};
};
