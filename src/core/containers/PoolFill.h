// How many free items a pool has, and how many it keeps at most.
#pragma once

#include <cstddef>

struct PoolFill {
  size_t count = 0, maxCapacity = 0;
};
