// After the step "use thumbs only", the player's steps do nothing that a finger on the screen could not: he turns by
// dragging, walks with the pad, and takes things from the bag.
#pragma once

#include "engine/Maths.h"

class Item;

namespace Thumbs {

bool AreUsed();
void Refuse();  // throws while they are: for steps that no thumb could do

void Turn(Vector2 angles);  // yaw and pitch in degrees
void WalkTo(Vector3 goal);  // one thumb on the pad, while the other steers
void Take(const Item& item);

}  // namespace Thumbs
