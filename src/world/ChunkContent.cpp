#include "world/ChunkContent.h"

#include "core/containers/SharedPool.h"
#include "world/ChunkContentPool.h"

namespace {

constexpr size_t kMostFree = 32;  // more than leave the window when it moves by one chunk
constexpr uint8_t kPlains = 1;

SharedPool<ChunkContent>& ThePool() {
  static auto& pool = *new SharedPool<ChunkContent>(kMostFree);
  return pool;
}

}  // namespace

PoolFill ChunkContentPoolFill() {
  return ThePool().Fill();
}

ChunkContentPtr ChunkContent::Create() {
  std::unique_ptr<ChunkContent> content = ThePool().Take();
  content->Reset();
  return ChunkContentPtr(content.release());
}

void ChunkContent::PutBack::operator()(ChunkContent* content) const {
  ThePool().Give(std::unique_ptr<ChunkContent>(content));
}

void ChunkContent::Reset() {
  for (std::atomic<uint32_t>& cell : Blocks) cell.store(0, std::memory_order_relaxed);
  for (std::atomic<uint8_t>& height : HeightMap) height.store(0, std::memory_order_relaxed);
  Biomes.fill(kPlains);
}
