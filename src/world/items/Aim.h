// Where the player points: the ray of a finger and the block that it hits within reach. A tap casts its ray once, and
// all who act on it share the result.
#pragma once

#include <optional>

#include "core/settings/Globals.h"
#include "world/RayBoxCollision.h"

struct Aim {
  Aim(const Map& map, const Ray& ray)
      : ray(ray), hit(RayBoxCollision::Cast(map, ray, Globals::InteractionDistance())) {}

  Ray ray;
  std::optional<RayBoxCollision::Hit> hit;
};
