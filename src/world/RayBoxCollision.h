// Ray casts, which find the block that a ray of the scene hits first: what the player taps, what stops an arrow, what
// hides one creature from another. Blocks are hit at their real box, so a ray passes over a slab. Air, fluids and
// places that are not loaded stop nothing.
//
//   if (auto hit = RayBoxCollision::Cast(map, ray, reach)) Dig(hit->block);
//
// Any thread.
#pragma once

#include <optional>

#include "core/maths/Directions.h"
#include "core/maths/Vector3i.h"
#include "engine/Maths.h"

class Map;

namespace RayBoxCollision {

struct Hit {
  Vector3i block;           // in the map
  CardinalDirections side;  // None from inside, and on posts of fences, which are thinner than they take themselves for
  Vector3 point;            // in the scene
  float distance;

  Vector3i InFront() const { return block + Vector3i(side); }  // where a new block goes
};

// The first hit nearer than the reach.
std::optional<Hit> Cast(const Map& map, const Ray& ray, float reach);
// Whether a block lies between two points of the scene.
bool IsBlocked(const Map& map, Vector3 from, Vector3 to);

// From the ray's origin to the box: 0 from inside, the largest float when it misses.
float RayBoxIntersection(const Ray& ray, Vector3 center, Vector3 size);

}  // namespace RayBoxCollision

// A line of sight from cell to cell of the map.
struct Rayi {
  Vector3i origin;
  Vector3 direction;  // in the map's axes, with length 1

  Vector3i GetPoint(float distance) const { return Vector3i(Vector3(origin) + direction * distance); }
};
