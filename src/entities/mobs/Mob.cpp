#include "entities/mobs/Mob.h"

#include <utility>

#include "engine/Random.h"
#include "engine/Time.h"
#include "entities/models/ModelBase.h"

void Mob::OnCreated() {
  LivingEntity::OnCreated();
  Head = Model().Object().FindBelow("Head");
}

void Mob::OnStarted() {
  LivingEntity::OnStarted();
  if (MetaData < 0 || MetaData >= Model().SkinCount()) MetaData = Random::Int(0, Model().SkinCount());
  Model().SetSkin(MetaData);
}

void Mob::UpdateAiTasks() {
  if (IsDead() || !IsActive()) return;
  _senses.ClearSensingCache();
  _targetTasks.OnUpdateTasks();
  _tasks.OnUpdateTasks();
  _pathNavigate.OnUpdateNavigation();
  UpdateAiTick();
  _moveHelper.OnUpdate();
  IsJumping = std::exchange(_wantsToJump, false);
}

void Mob::Jump() {
  LivingEntity::Jump();
  Model().Play("Jump", 1, false);
}

void Mob::Rotate(Vector3 euler) {
  _isTurning = true;
  _turnsTo = euler;
}

void Mob::Turn() {
  constexpr float kDegreesPerSecond = 180;
  const float yaw = StepAngle(Rotation().y, _turnsTo.y, kDegreesPerSecond * Time::FrameSeconds());
  SetRotation({_turnsTo.x, yaw, _turnsTo.z});
  _isTurning = yaw != _turnsTo.y;
}

void Mob::OnFrame() {
  if (_isTurning) Turn();
  LivingEntity::OnFrame();
}

float Mob::PlayIdleAnimation() {
  if (IdleAnimations.empty()) return 0;
  const int chosen = Random::Int(0, static_cast<int>(IdleAnimations.size()));
  return Model().PlayAll(IdleAnimations[static_cast<size_t>(chosen)].GetAnimation());
}

void Mob::PlayIdleSound() {
  if (IdleSounds.empty()) return;
  PlaySound(IdleSounds[static_cast<size_t>(Random::Int(0, static_cast<int>(IdleSounds.size())))]);
}
