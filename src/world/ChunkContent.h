// The big arrays of a chunk. They come from a pool and go back to it by themselves:
//
//   ChunkContentPtr content = ChunkContent::Create();      // air, heights 0, Plains
//   content->SetBlock(BlockData(BlockSet::STONE_ID, 0, 0, 0), x, y, z);
//   content->SetHeight(x, z, y + 1);
//   auto chunk = std::make_shared<Chunk>(position, std::move(content));
//
// Each cell is one atomic word: any thread may read and write at any time and sees whole cells. x and z are 0 to 15,
// y is 0 to 127; nothing checks it.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>

#include "world/BlockData.h"

class ChunkContent {
 public:
  static constexpr int BLOCKS_COUNT = 16 * 128 * 16;

  struct PutBack {
    void operator()(ChunkContent* content) const;
  };
  static std::unique_ptr<ChunkContent, PutBack> Create();

  static constexpr int IndexOf(int x, int y, int z) { return x << 11 | y << 4 | z; }
  static constexpr Vector3i PlaceOf(int index) { return {index >> 11, index >> 4 & 127, index & 15}; }

  BlockData GetBlock(int index) const { return BlockData::FromBits(Blocks[index].load(std::memory_order_relaxed)); }
  BlockData GetBlock(int x, int y, int z) const { return GetBlock(IndexOf(x, y, z)); }
  void SetBlock(BlockData cell, int index) { Blocks[index].store(cell.Bits(), std::memory_order_relaxed); }
  void SetBlock(BlockData cell, int x, int y, int z) { SetBlock(cell, IndexOf(x, y, z)); }

  // Change one thing of a cell, and only while its block is still the one that was seen, so that they never undo what
  // somebody has just built. False when it is another.
  bool SetSkyLight(int light, BlockData seen, int index) {
    return Change(seen, index, [light](BlockData& cell) { cell.SetSkyLight(light); });
  }
  bool SetBlockLight(int light, BlockData seen, int index) {
    return Change(seen, index, [light](BlockData& cell) { cell.SetBlockLight(light); });
  }

  // One above the highest opaque cell of the column, 0 without any: from there up the sky is seen.
  int Height(int x, int z) const { return HeightMap[x << 4 | z].load(std::memory_order_relaxed); }
  void SetHeight(int x, int z, int height) {
    HeightMap[x << 4 | z].store(static_cast<uint8_t>(height), std::memory_order_relaxed);
  }

  // Not to be changed once other threads know the chunk.
  uint8_t Biome(int x, int z) const { return Biomes[x << 4 | z]; }
  void SetBiome(int x, int z, uint8_t id) { Biomes[x << 4 | z] = id; }

  std::array<std::atomic<uint32_t>, BLOCKS_COUNT> Blocks;  // x by x, then y by y, then z by z
  std::array<std::atomic<uint8_t>, 256> HeightMap;         // x by x, then z by z
  std::array<uint8_t, 256> Biomes;

 private:
  void Reset();
  template <typename Action>
  bool Change(BlockData seen, int index, Action action) {
    std::atomic<uint32_t>& word = Blocks[static_cast<size_t>(index)];
    uint32_t bits = word.load(std::memory_order_relaxed);
    for (;;) {
      BlockData cell = BlockData::FromBits(bits);
      if (cell.Id() != seen.Id()) return false;
      action(cell);
      if (word.compare_exchange_weak(bits, cell.Bits(), std::memory_order_relaxed)) return true;
    }
  }
};

using ChunkContentPtr = std::unique_ptr<ChunkContent, ChunkContent::PutBack>;
