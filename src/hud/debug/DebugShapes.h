// Boxes and arrows in the world, of debug lines. The game draws none: add a call while you look for a fault.
#pragma once

#include "engine/drawing/DebugLines.h"

namespace DrawBounds {

inline void ForDebug(const Box& box, Color color, float duration) {
  DebugLines::AddBox(box, color, duration);
}

}  // namespace DrawBounds

namespace DrawArrow {

// For one frame. The angle of the head is in degrees.
void ForGizmo(Vector3 pos, Vector3 direction, Color color, float arrowHeadLength, float arrowHeadAngle);

}  // namespace DrawArrow
