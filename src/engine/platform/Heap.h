// How much memory the program has taken from the system for its objects, and how much of that is in use. Bytes; both
// are 0 where the C library does not tell.
#pragma once

#include <cstddef>

struct Heap {
  size_t reserved = 0, allocated = 0;

  static Heap Measure();
};
