/*
 * Scores cells for a monster's walks, from 0.5 without light to -0.5 at MAX_LIGHT, and warns of
 * kinds without an attack.
 */
#include "entities/mobs/EntityMob.h"

#include "core/log/SLogger.h"
#include "world/LightComputer.h"

void EntityMob::OnCreated() {
  Mob::OnCreated();
  if (Kind().attack == MobKind::Attack::None)
    SLogger::LogWarning(LogComponents::Mobs, "Mob " + Object().Name() + " has not attack animation");
}

float EntityMob::GetBlockPathWeight(Vector3i cell) const {
  return 0.5f - static_cast<float>(LightComputer::GetBlockLightLevel(cell)) / LightComputer::MAX_LIGHT;
}
