// The clocks of the engine. In a simulated run each frame lasts exactly 1/60 s for all of them but ClockMilliseconds.
#pragma once

#include <cstdint>

namespace Time {

float FrameSeconds();  // how long the last frame took, at most 1/3 s
double Seconds();      // frame time since the start
double RealSeconds();  // time since the start, as of this frame
int64_t FrameCount();
int64_t ClockMilliseconds();  // the machine's monotonic clock, for networks and budgets; any thread

// The engine's call at the beginning of each frame.
void BeginFrame(double secondsSinceLast);

}  // namespace Time
