/*
 * Gives an arrow its body and, when it strikes, hurts the entity it hit, if there is one, and
 * removes the arrow.
 */
#include "entities/things/ArrowEntity.h"

#include "engine/Random.h"
#include "entities/models/BodyModel.h"

void ArrowEntity::AddBody(SceneObject& object) {
  BodyModel::Make<BodyModel>(object, "arrow");
}

void ArrowEntity::OnImpact(const Impact& hit) {
  constexpr int kWeak = 6, kStrong = 9;
  const bool isLucky = Random::Int(0, 5) == 0;
  // A full draw does 9, or 10 with luck, as true adds 1; anything below 1 does 6.
  const int damage = InitialSpeed < 1 ? kWeak : kStrong + isLucky;
  if (hit.entity) hit.entity->DamageEntity(damage, Thrower());
  Dispose();
}
