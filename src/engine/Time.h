// The clocks of the engine. In a simulated run each frame lasts exactly 1/60 s for all of them but Clock.
#pragma once

#include <cstdint>

namespace Time {

float FrameSeconds();    // how long the last frame took, at most 1/3 s
double Seconds();        // frame time since the start
double RealSeconds();    // time since the start
int64_t FrameCount();
int64_t ClockMilliseconds();  // the machine's monotonic clock, for networks and budgets

}  // namespace Time
