// The cells of simple shapes. Each calls `put` for every one of them.
#pragma once

#include <functional>

#include "core/maths/Randomizer.h"
#include "core/maths/Vector3i.h"

namespace Shapes {

using Put = std::function<void(Vector3i)>;

// Between two corners, in any order.
void Box(Vector3i from, Vector3i to, const Put& put);
void Walls(Vector3i from, Vector3i to, const Put& put);
void Line(Vector3i from, Vector3i to, const Put& put);

void Ball(Vector3i middle, float radius, float halfHeight, const Put& put);

// These stand on their foot, or hang from it when the height is negative.
void Round(Vector3i foot, float radius, int height, const Put& put);
void Ring(Vector3i foot, float radius, int height, const Put& put);
void Cone(Vector3i foot, float radius, int height, const Put& put);

// Over a rectangle at the height of `from`, with the ridge along z. The gables stand one block inside its ends.
void Roof(Vector3i from, Vector3i to, const Put& tile, const Put& gable);

// The walls of a square maze, in which one way leads from each cell to each other. A cell and its wall are three wide.
void Maze(Vector3i corner, int cells, int height, Randomizer& random, const Put& put);

}  // namespace Shapes
