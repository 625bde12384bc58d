#include "engine/Random.h"

#include <atomic>
#include <chrono>

namespace Random {
namespace {

constexpr uint64_t kStep = 0x9E3779B97F4A7C15;

// A counter whose values are scrambled: any thread can draw without a lock.
std::atomic<uint64_t> counter = uint64_t(std::chrono::system_clock::now().time_since_epoch().count());

uint32_t Draw() {
  uint64_t value = counter.fetch_add(kStep, std::memory_order_relaxed) + kStep;
  value = (value ^ (value >> 30)) * 0xBF58476D1CE4E5B9;
  value = (value ^ (value >> 27)) * 0x94D049BB133111EB;
  return uint32_t((value ^ (value >> 31)) >> 32);
}

}  // namespace

int Int(int from, int to) {
  if (to <= from) return from;
  const uint64_t span = uint64_t(int64_t(to) - from);
  return int(from + int64_t((Draw() * span) >> 32));
}

float Float() {
  return float(Draw() >> 8) * 0x1p-24f;
}

float Float(float from, float to) {
  const float drawn = from + (to - from) * Float();
  return drawn < to || to <= from ? drawn : from;  // rounding can reach the end
}

int Sign() {
  return Draw() & 1 ? 1 : -1;
}

void SetSeed(uint64_t seed) {
  counter = seed;
}

}  // namespace Random
