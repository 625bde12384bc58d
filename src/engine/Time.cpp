#include "engine/Time.h"

#include <algorithm>
#include <chrono>

namespace Time {
namespace {

constexpr float kLongestFrame = 1.0f / 3;

float frameSeconds = 0;
double seconds = 0;
double realSeconds = 0;
int64_t frameCount = 0;

}  // namespace

float FrameSeconds() {
  return frameSeconds;
}
double Seconds() {
  return seconds;
}
double RealSeconds() {
  return realSeconds;
}
int64_t FrameCount() {
  return frameCount;
}

int64_t ClockMilliseconds() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch())
      .count();
}

void BeginFrame(double secondsSinceLast) {
  ++frameCount;
  frameSeconds = std::min(float(secondsSinceLast), kLongestFrame);
  seconds += frameSeconds;
  realSeconds += secondsSinceLast;
}

}  // namespace Time
