#include "engine/platform/Heap.h"

#include <malloc.h>

Heap Heap::Measure() {
#ifdef __GLIBC__
  const struct mallinfo2 heap = mallinfo2();
  return {.reserved = heap.arena + heap.hblkhd, .allocated = heap.uordblks + heap.hblkhd};
#else
  return {};
#endif
}
