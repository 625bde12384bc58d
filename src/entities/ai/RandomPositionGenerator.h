// A place to walk to: of ten random blocks nearby, the one that the mob likes best. Points are the scene's, with whole
// numbers.
#pragma once

#include <optional>

#include "engine/Maths.h"

class Mob;

namespace RandomPositionGenerator {

// Up to so many blocks away. With no direction there always is one.
std::optional<Vector3> FindRandomTarget(const Mob& mob, int width, int height);
// On the side of the point, or on the other one.
std::optional<Vector3> FindRandomTargetBlockTowards(const Mob& mob, int width, int height, Vector3 point);
std::optional<Vector3> FindRandomTargetBlockAwayFrom(const Mob& mob, int width, int height, Vector3 point);

}  // namespace RandomPositionGenerator
