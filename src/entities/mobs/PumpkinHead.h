// A monster that takes off its head and throws it. It has a new one as soon as that has burst.
#pragma once

#include "entities/ai/CombatTasks.h"
#include "entities/mobs/EntityMob.h"

class PumpkinHead : public EntityMob, public IRangedAttackMob {
 public:
  using EntityMob::EntityMob;

  void AttackEntityWithRangedAttack(LivingEntity& target) override;
  float EyeHeight() const override;
  void Kill() override;

 private:
  Routine Attack(Handle<LivingEntity> target);
  void ThrowHead(const LivingEntity& target);
  void ShowHead(bool isShown);

  Subscription _headImpact;
};
