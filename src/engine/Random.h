// The one source of chance that everything shares but the making of worlds, which has generators of its own. Seeded by
// the clock; a test sets the seed, and then the same steps lead to the same game. Any thread.
#pragma once

#include <cstdint>

namespace Random {

int Int(int from, int to);  // from `from` to below `to`; `from` when there is nothing between
float Float();              // from 0 to below 1
float Float(float from, float to);
int Sign();  // -1 or 1

void SetSeed(uint64_t seed);

}  // namespace Random
