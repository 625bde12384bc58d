// Random numbers. The same seed gives the same sequence on every machine, for good: worlds are generated from it and
// only partly stored, so neither the generator nor its draws may ever change.
//
//   Randomizer random(HashOf(chunk));          // neighbouring seeds give unrelated sequences
//   int height = random.Next(4, 7);            // 4, 5 or 6
//
// What need not be repeatable draws from engine/Random.h.
#pragma once

#include <cstdint>

class Randomizer {
 public:
  constexpr explicit Randomizer(int64_t seed) : _state(Mix(static_cast<uint64_t>(seed) + kStep)) {}

  // From 0 to below the end, which is at least 1.
  constexpr int32_t Next(int32_t end) {
    return end <= 1 ? (Next64(), 0) : static_cast<int32_t>((Next64() >> 32) * static_cast<uint32_t>(end) >> 32);
  }
  // From the begin to below the end.
  constexpr int32_t Next(int32_t begin, int32_t end) { return begin + Next(end - begin); }

  // From 0 to below 1.
  constexpr double NextDouble() { return static_cast<double>(Next64() >> 11) * 0x1p-53; }
  constexpr float NextFloat() { return static_cast<float>(Next64() >> 40) * 0x1p-24f; }

  constexpr uint64_t Next64() { return Mix(_state += kStep); }

 private:
  // A counter with an odd step, each value scrambled until every bit depends on every other.
  static constexpr uint64_t kStep = 0x9E3779B97F4A7C15;
  static constexpr uint64_t Mix(uint64_t value) {
    value = (value ^ value >> 30) * 0xBF58476D1CE4E5B9;
    value = (value ^ value >> 27) * 0x94D049BB133111EB;
    return value ^ value >> 31;
  }

  uint64_t _state;
};
