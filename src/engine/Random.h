// The one source of random numbers that everything shares but the making of worlds, which has generators of its own.
// Seeded by the clock; a test sets the seed, and then the same steps lead to the same game. Any thread.
#pragma once

#include <cstdint>
#include <iterator>

#include "engine/Errors.h"

namespace Random {

int Int(int from, int to);  // from `from` to below `to`; `from` when there is nothing between
float Float();              // from 0 to below 1
float Float(float from, float to);
int Sign();  // -1 or 1

inline bool GetBoolWithProbability(float probability) {
  return Float() <= probability;
}

// One of the items; an empty list is a MissingArgumentError.
template <typename Items>
decltype(auto) GetRandomItem(Items&& items) {
  if (std::empty(items)) throw MissingArgumentError("items", "List is empty");
  return items[static_cast<size_t>(Int(0, static_cast<int>(std::size(items))))];
}

void SetSeed(uint64_t seed);

}  // namespace Random
