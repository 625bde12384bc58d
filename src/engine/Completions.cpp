#include "engine/Completions.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/Errors.h"

namespace Completions {
namespace {

struct Queue {
  std::mutex mutex;
  std::vector<std::function<void()>> news;
  std::vector<std::function<void()>> spare;  // of the main thread: news in every frame allocate nothing
};

Queue& Waiting() {
  static auto& queue = *new Queue;  // threads may still post while the program ends
  return queue;
}

}  // namespace

void Post(std::function<void()> news) {
  std::lock_guard lock(Waiting().mutex);
  Waiting().news.push_back(std::move(news));
}

void Deliver() {
  std::vector<std::function<void()>> news = std::move(Waiting().spare);
  {
    std::lock_guard lock(Waiting().mutex);
    news.swap(Waiting().news);
  }
  for (const auto& piece : news) RunGuarded(piece);
  news.clear();
  Waiting().spare = std::move(news);
}

}  // namespace Completions
