// Lines in the world that show what code is doing, seen through everything. Main thread only.
#pragma once

#include "engine/Maths.h"

struct View;

namespace DebugLines {

void Add(Vector3 from, Vector3 to, Color color, float seconds = 0);  // 0 is one frame
void AddBox(const Box& box, Color color, float seconds = 0);

// ---- For Graphics ----
void Draw(const View& view);
void ForgetOld();

}  // namespace DebugLines
