#include "entities/things/PumpkinHeadHead.h"

#include "entities/mobs/PumpkinHead.h"
#include "entities/models/BodyModel.h"
#include "render/BlockCrushParticles.h"
#include "world/blocks/BlockIds.h"
#include "world/items/ItemSet.h"

void PumpkinHeadHead::AddBody(SceneObject& object) {
  BodyModel::Make<BodyModel>(object, "pumpkin");
}

// A thrower that is dying still counts; once it is gone, the head does no harm.
void PumpkinHeadHead::OnImpact(const Impact& hit) {
  auto* thrower = dynamic_cast<PumpkinHead*>(Thrower());
  if (thrower && hit.entity == thrower) return;
  if (thrower && hit.entity) hit.entity->DamageEntity(thrower->AttackPoints(), thrower);
  if (auto* particles = BlockCrushParticles::Instance())
    particles->ShowCrashParticles(hit.point, ItemSet::Get(BlockSet::PUMPKIN_ID), 1);
  Dispose();
}
