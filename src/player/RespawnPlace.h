// Where the player comes back after death, in land that is loaded.
#pragma once

#include "core/maths/Vector3i.h"

class Map;

namespace RespawnPlace {

// On open ground up to ten blocks from there.
Vector3i NearStart(const Map& map, Vector3i start);
// At the bed, or beside it when something stands on it.
Vector3i NearBed(const Map& map, Vector3i bed);

}  // namespace RespawnPlace
