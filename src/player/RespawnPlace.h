// Where the player comes back after death, in land that is loaded.
#pragma once

#include "core/maths/Vector3i.h"

class Map;

namespace RespawnPlace {

// On open ground up to ten blocks from there.
Vector3i NearStart(const Map& map, Vector3i start);
// On the bed, or beside it where there is too little room; above all that was built there when there is none.
Vector3i NearBed(const Map& map, Vector3i bed);

}  // namespace RespawnPlace
