#include "engine/platform/Heap.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

Heap Heap::Measure() {
#ifdef __GLIBC__
  const struct mallinfo2 heap = mallinfo2();
  return {.reserved = heap.arena + heap.hblkhd, .allocated = heap.uordblks + heap.hblkhd};
#else
  return {};
#endif
}
