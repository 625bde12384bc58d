// Ways to look at land. Left and right are as the player sees them when he looks north.
#pragma once

#include "Land.h"
#include "core/Picture.h"

// One pixel a column, shaded by its slope.
Picture FromAbove(const Land& land);
Picture Biomes(const Land& land);

// The rock along a row of columns, from bedrock to the treetops: caves dark, ores bright.
Picture Cut(const Land& land, int z);

// What somebody sees who stands in a column, lifted some blocks above the ground. Yaw in degrees: 0 looks north and
// grows clockwise.
Picture FromGround(const Land& land, Vector2i column, float yaw, float lift);
