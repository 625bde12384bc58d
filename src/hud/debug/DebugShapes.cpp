/*
 * Draws an arrow as a shaft and two short strokes that run back from its tip.
 */
#include "hud/debug/DebugShapes.h"

void DrawArrow::ForGizmo(Vector3 pos, Vector3 direction, Color color, float arrowHeadLength, float arrowHeadAngle) {
  // A zero vector has no direction to normalise.
  if (direction == Vector3(0)) return;
  const Vector3 tip = pos + direction;
  DebugLines::Add(pos, tip, color);
  // An angle of 20 turns the direction by 200 and 160 degrees about Y.
  for (float angle : {180 + arrowHeadAngle, 180 - arrowHeadAngle}) {
    DebugLines::Add(tip, tip + FromEuler({0, angle, 0}) * glm::normalize(direction) * arrowHeadLength, color);
  }
}
