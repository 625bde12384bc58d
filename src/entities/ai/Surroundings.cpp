#include "entities/ai/Surroundings.h"

#include <vector>

#include "entities/mobs/Mob.h"
#include "world/Map.h"

std::span<Entity* const> Surroundings::Of(const Mob& mob, const EntityType& type, Vector3 reach) {
  static std::vector<Entity*> found;
  Map::Instance()->GetEntitiesWithinAABB(type, mob.BoundingBox.Expand(reach.x, reach.y, reach.z), found);
  return found;
}

LivingEntity* Surroundings::FindClosest(const Mob& mob, const EntityType& type, float distance) {
  if (&type == &EntityType::Player) return LivingEntity::LocalPlayer.Get();
  Entity* found =
      Map::Instance()->FindNearestEntityWithinAABB(type, mob.BoundingBox.Expand(distance, 3, distance), mob);
  return found && found->Type().Is(EntityType::Living) ? static_cast<LivingEntity*>(found) : nullptr;
}

bool Surroundings::IsAlive(const LivingEntity* entity) {
  return entity && entity->IsEntityAlive();
}
