// Counts what C++ code takes from the heap, for what must take nothing in a steady frame.
//
//   EXPECT_EQ(CountAllocations([] { RunFrame(); }), 0);
#pragma once

#include <cstdint>

int64_t AllocationsSoFar();

template <typename Action>
int64_t CountAllocations(Action action) {
  int64_t before = AllocationsSoFar();
  action();
  return AllocationsSoFar() - before;
}
