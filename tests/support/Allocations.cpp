/*
 * Replaces the global new and delete with malloc and free, adding one to a shared atomic count at
 * each allocation, whichever thread makes it.
 */
#include "support/Allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> allocations = 0;

int64_t AllocationsSoFar() {
  return allocations;
}

// Sanitizers bring their own: with them nothing is counted.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

void* operator new(size_t size) {
  allocations++;
  // malloc(0) may return null, which would look like exhausted memory, so an empty request takes
  // one byte.
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
void* operator new[](size_t size) {
  return operator new(size);
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete[](void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
  std::free(memory);
}
void operator delete[](void* memory, size_t) noexcept {
  std::free(memory);
}

#endif
