// Where a player can stand in land that has just been loaded.
//
//   Vector3i block = StartPlace::Find(map, {58, 80, 68});               // in a new world
//   Vector3 point = StartPlace::MakeFree(map, Vector3i::Map2ScenePosition(block));
#pragma once

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"

class Map;

namespace StartPlace {

// The lowest free block over open ground in the column of this one or beside it, but not on a tree.
Vector3i Find(const Map& map, Vector3i near);

// The lowest cell over the ground of a column in which one can stand, or 0 without one.
int GroundAt(const Map& map, Vector3i column);

// The point of the scene, raised out of the ground and moved off a wall that his body would touch.
Vector3 MakeFree(const Map& map, Vector3 point);

}  // namespace StartPlace
