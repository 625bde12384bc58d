/*
 * Runs the ranged attack as a routine of three clips. The head leaves the neck between the second
 * and the third, and the figure's own head stays hidden until the thrown one reports its impact.
 */
#include "entities/mobs/PumpkinHead.h"

#include "entities/EntityList.h"
#include "entities/models/BodyModel.h"
#include "entities/things/PumpkinHeadHead.h"

float PumpkinHead::EyeHeight() const {
  return Head->Position().y - Position().y;
}

void PumpkinHead::AttackEntityWithRangedAttack(LivingEntity& target) {
  ShowHead(true);
  Start(Attack(target));
}

Routine PumpkinHead::Attack(Handle<LivingEntity> target) {
  TurnTo(*target);
  Model().Stop();
  co_await Seconds(Model().Play("AttackBegin"));
  // The target may be gone after a wait, so its handle is asked again before it is used.
  if (!target) co_return;
  co_await Seconds(Model().Play("AttackMiddle"));
  if (!target) co_return;
  ThrowHead(*target);
  PlayAttackSound();
  Model().Play("AttackEnd");
}

void PumpkinHead::ThrowHead(const LivingEntity& target) {
  constexpr Vector3 kPlayersEyes{0, 1.8f, 0};
  const Vector3 neck = Head->Position();
  auto& head = static_cast<PumpkinHeadHead&>(EntityList::Instance()->Instantiate("PumpkinHeadHead", neck));
  // If the new head is destroyed at once, nothing flies and the own head stays on.
  if (head.Object().IsDestroyed()) return;
  // A handle, since the thrower may be gone before its head lands.
  _headImpact = head.ImpactAction.Subscribe([own = Handle(*this)] {
    if (own) own->ShowHead(true);
  });
  head.Initialize(*this, {neck, Normalized(target.Position() + kPlayersEyes - neck)});
  ShowHead(false);
}

void PumpkinHead::Kill() {
  EntityMob::Kill();
  ShowHead(true);
}

void PumpkinHead::ShowHead(bool isShown) {
  Figure().SetLayerVisible("Head", isShown);
}
