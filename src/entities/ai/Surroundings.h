// Finds the entities near a mob, for its tasks.
#pragma once

#include <span>

#include "engine/Maths.h"

class Entity;
struct EntityType;
class LivingEntity;
class Mob;

namespace Surroundings {

// Those of the type whose boxes come so near to the mob's, itself too. Valid until the next call.
std::span<Entity* const> Of(const Mob& mob, const EntityType& type, Vector3 reach);

// For the type of players the player, however far. Else the nearest living one at most so far away, and 3 blocks above
// or below. None when there is nobody.
LivingEntity* FindClosest(const Mob& mob, const EntityType& type, float distance);

bool IsAlive(const LivingEntity* entity);  // false for none

}  // namespace Surroundings
