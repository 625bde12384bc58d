#include "engine/Completions.h"

#include <utility>
#include <vector>

#include "engine/Errors.h"
#include "engine/Mutex.h"

namespace Completions {
namespace {

struct Queue {
  Mutex mutex;
  std::vector<std::function<void()>> callbacks GUARDED_BY(mutex);
  std::vector<std::function<void()>> spare;  // of the main thread: callbacks in every frame allocate nothing
};

Queue& Waiting() {
  static auto& queue = *new Queue;  // threads may still post while the program ends
  return queue;
}

}  // namespace

void Post(std::function<void()> callback) {
  Queue& queue = Waiting();
  const MutexLock lock(queue.mutex);
  queue.callbacks.push_back(std::move(callback));
}

void Deliver() {
  Queue& queue = Waiting();
  std::vector<std::function<void()>> callbacks = std::move(queue.spare);
  {
    const MutexLock lock(queue.mutex);
    callbacks.swap(queue.callbacks);
  }
  for (const auto& callback : callbacks) RunGuarded(callback);
  callbacks.clear();
  queue.spare = std::move(callbacks);
}

}  // namespace Completions
