// Where a player can stand in land that has just been loaded.
//
//   Vector3i block = StartPlace::Find(map, {58, 80, 68});               // in a new world
//   Vector3 point = StartPlace::MakeFree(map, Vector3i::Map2ScenePosition(block));
#pragma once

#include <optional>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"

class Map;

namespace StartPlace {

// The lowest free block over open ground in the column of this one or beside it, but not on a tree.
std::optional<Vector3i> FindGround(const Map& map, Vector3i near);
// The same; without one, on top of whatever is there.
Vector3i Find(const Map& map, Vector3i near);

// The point of the scene, moved off the walls that his body would touch. None where he does not fit.
std::optional<Vector3> FindRoom(const Map& map, Vector3 point);
// The same, but raised until he fits; one who cannot dig also out of a closed hollow.
Vector3 MakeFree(const Map& map, Vector3 point, bool canDig = true);

}  // namespace StartPlace
