// The six directions of the voxel world, seen from the map and seen from a cube. Equal numbers mean the same direction,
// and index Vector3i::Directions; a mask of faces uses bit i for face i.
#pragma once

#include <cstdint>

enum class CardinalDirections : int32_t { North, South, East, West, Top, Bottom, None };
enum class CubeFace : int32_t { Front, Back, Right, Left, Top, Bottom };
