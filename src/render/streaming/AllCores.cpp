/*
 * Shares out the numbers through one atomic counter, so a thread that gets quick work simply takes
 * more of it.
 */
#include "render/streaming/AllCores.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

#include "engine/Engine.h"
#include "engine/Errors.h"

void OnAllCores(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  const auto runSome = [&] {
    for (size_t i = next++; i < count; i = next++) RunGuarded([&] { work(i); });
  };
  std::vector<std::thread> helpers;
  if (!Engine::IsSimulated()) {
    // hardware_concurrency may return 0. The calling thread works too, so 8 cores and a count of 3
    // start 2 helpers.
    const size_t cores = std::max(1u, std::thread::hardware_concurrency());
    for (size_t i = 1; i < std::min(cores, count); ++i) helpers.emplace_back(runSome);
  }
  runSome();
  for (std::thread& helper : helpers) helper.join();
}
