#include "world/ChunkContent.h"

#include <mutex>
#include <vector>

#include "world/ChunkContentPool.h"

namespace {

constexpr size_t kMostFree = 32;  // more than leave the window when it moves by one chunk
constexpr uint8_t kPlains = 1;

struct Pool {
  std::mutex mutex;
  std::vector<std::unique_ptr<ChunkContent>> free;
};

// Never ends: workers and the caches of threads may let go of a chunk while the program ends.
Pool& ThePool() {
  static Pool& pool = *new Pool;
  return pool;
}

}  // namespace

PoolFill ChunkContentPoolFill() {
  Pool& pool = ThePool();
  std::lock_guard lock(pool.mutex);
  return {pool.free.size(), kMostFree};
}

ChunkContentPtr ChunkContent::Create() {
  std::unique_ptr<ChunkContent> content;
  {
    Pool& pool = ThePool();
    std::lock_guard lock(pool.mutex);
    if (!pool.free.empty()) {
      content = std::move(pool.free.back());
      pool.free.pop_back();
    }
  }
  if (!content) content = std::make_unique<ChunkContent>();
  content->Reset();
  return ChunkContentPtr(content.release());
}

void ChunkContent::PutBack::operator()(ChunkContent* content) const {
  std::unique_ptr<ChunkContent> owned(content);
  Pool& pool = ThePool();
  std::lock_guard lock(pool.mutex);
  if (pool.free.size() < kMostFree) pool.free.push_back(std::move(owned));
}

void ChunkContent::Reset() {
  for (std::atomic<uint32_t>& cell : Blocks) cell.store(0, std::memory_order_relaxed);
  for (std::atomic<uint8_t>& height : HeightMap) height.store(0, std::memory_order_relaxed);
  Biomes.fill(kPlains);
}
