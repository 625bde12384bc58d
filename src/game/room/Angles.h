// A player's yaw as moves carry it: a level direction of any length whose x and z lie between -1 and 1. The angle 0
// looks along z, and a quarter turn along -x.
#pragma once

#include "engine/Maths.h"

namespace Angles {

// In radians, 0 to a whole turn; 0 for what is no such direction.
float GetAngle(float atX, float atZ);
// The direction of an angle from 0 to 6.28, in steps of 0.01. Any other is logged, and gives no direction.
Vector3 GetAt(float angle);

}  // namespace Angles
