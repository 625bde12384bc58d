// Destroys the blocks round a point, lights the TNT among them, and hurts and pushes what lives near.
#pragma once

#include "core/maths/AABB.h"
#include "engine/Maths.h"

class Map;

namespace Explosion {

// At a point of the scene: 3 for TNT, 2 for a creeper. In survival games some blocks drop what they yield and some of
// what containers held flies out. Main thread.
void DoExplosion(Map& map, Vector3 position, float power);

// How much of a box can be seen from a point, 0 to 1.
float GetBlockDensity(const Map& map, Vector3 explosion, const AABB& box);

}  // namespace Explosion
