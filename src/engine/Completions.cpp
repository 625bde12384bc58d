#include "engine/Completions.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/Errors.h"

namespace Completions {
namespace {

struct Queue {
  std::mutex mutex;
  std::vector<std::function<void()>> callbacks;
  std::vector<std::function<void()>> spare;  // of the main thread: callbacks in every frame allocate nothing
};

Queue& Waiting() {
  static auto& queue = *new Queue;  // threads may still post while the program ends
  return queue;
}

}  // namespace

void Post(std::function<void()> callback) {
  std::lock_guard lock(Waiting().mutex);
  Waiting().callbacks.push_back(std::move(callback));
}

void Deliver() {
  std::vector<std::function<void()>> callbacks = std::move(Waiting().spare);
  {
    std::lock_guard lock(Waiting().mutex);
    callbacks.swap(Waiting().callbacks);
  }
  for (const auto& callback : callbacks) RunGuarded(callback);
  callbacks.clear();
  Waiting().spare = std::move(callbacks);
}

}  // namespace Completions
