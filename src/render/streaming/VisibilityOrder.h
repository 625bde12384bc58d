// In which order the sections round the player are shown:
//
//   1. those in view, plane by plane away from the player, each in rings round the line of sight
//   2. those beside his view
//   3. those behind him, nearest first
//   4. what the line of sight left out when it rose above the land or fell below it
#pragma once

#include <vector>

#include "core/maths/Vector3i.h"
#include "render/streaming/Viewpoint.h"
#include "world/ChunkletsBounds3i.h"

// The box of sections that are shown, up to `radius` away from the player on each axis. Above and below the world he
// sees what he would see at its edge.
ChunkletsBounds3i ViewBox(const Viewpoint& from, int radius);

// Each section of that box once.
std::vector<Vector3i> VisibilityOrder(const Viewpoint& from, int radius);
