// What players feel of blocks: an explosion in natural ground, with its drops and its light, must not cost a frame.
//
//   Explosion/4      a power of 4, far more than TNT has
//   RaysAlone        the same rays through the same ground, only reading cells: the least that any explosion costs
//   RandomTicks      one round of growth over a large field
#include <benchmark/benchmark.h>

#include <chrono>
#include <memory>

#include "engine/Random.h"
#include "world/Block.h"
#include "world/Entity.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"
#include "world/blocks/BlockKeeper.h"
#include "world/blocks/Explosion.h"

using namespace BlockSet;

namespace {

constexpr int kGround = 64;

// Grass over dirt over stone with ores and a few hollows.
ChunkPtr MakeChunk(Vector2i position) {
  ChunkContentPtr content = ChunkContent::Create();
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      int height = kGround + (x + z) / 6;
      for (int y = 0; y < height; ++y) {
        bool isHollow = y > 40 && y < 50 && Random::Int(0, 5) == 0;
        int rock = Random::Int(0, 20) == 0 ? COAL_ORE_ID : STONE_ID;
        int id = y == 0            ? BEDROCK_ID
                 : isHollow        ? AIR_ID
                 : y < height - 4  ? rock
                 : y == height - 1 ? DIRT_WITH_GRASS_ID
                                   : DIRT_ID;
        content->SetBlock(BlockData(id, 0, 1, 1), x, y, z);
      }
      for (int y = height; y < 128; ++y) content->SetBlock(BlockData(AIR_ID, 0, 15, 1), x, y, z);
      content->SetHeight(x, z, height);
    }
  }
  return std::make_shared<Chunk>(position, std::move(content));
}

struct Land {
  Land() {
    Random::SetSeed(1);
    map.Init(Bounds2i({0, 0}, 2), Bounds2i::Infinite, 0);
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) map.SetChunk(MakeChunk({x, z}));
    for (const ChunkPtr& chunk : map.Chunks())
      LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
    map.Update();
  }
  Map map;
  BlockKeeper keeper{map};
};

void Explosion(benchmark::State& state) {
  int drops = 0;
  Entity::Drop = [&](auto&&...) -> Entity* { return ++drops, nullptr; };
  int64_t broken = 0;
  for (auto _ : state) {
    auto land = std::make_unique<Land>();
    auto counting = land->map.BlockRemoved.Subscribe([&](Vector3i, BlockData) { ++broken; });
    auto start = std::chrono::steady_clock::now();
    Explosion::DoExplosion(land->map, {-8, kGround, 8}, static_cast<float>(state.range(0)));
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
  state.counters["broken"] = static_cast<double>(broken) / static_cast<double>(state.iterations());
  state.counters["drops"] = static_cast<double>(drops) / static_cast<double>(state.iterations());
  Entity::Drop = [](auto&&...) { return nullptr; };
}
BENCHMARK(Explosion)->Arg(3)->Arg(4)->UseManualTime()->Unit(benchmark::kMillisecond);

void RaysAlone(benchmark::State& state) {
  Land land;
  for (auto _ : state) {
    int seen = 0;
    for (int ray = 0; ray < 1352; ++ray) {
      Vector3 direction = glm::normalize(Vector3(ray % 16, ray / 16 % 16, ray / 256 * 3) - 7.5f) * 0.3f;
      Vector3 point(-8, kGround, 8);
      for (int step = 0; step < 18; ++step, point += direction)
        seen += land.map.GetBlockData(Vector3i::Scene2MapPosition(point)).Id();
    }
    benchmark::DoNotOptimize(seen);
  }
}
BENCHMARK(RaysAlone)->Unit(benchmark::kMillisecond);

void RandomTicks(benchmark::State& state) {
  Land land;
  for (int x = 0; x < 16; ++x)
    for (int z = 0; z < 16; ++z) {
      land.map.SetBlockAndRecompute(BlockData(FARMLAND_ID, 7, 1, 1), {x, 80, z}, Announce::No);
      land.map.SetBlockAndRecompute(BlockData(CROPS_BLOCK_ID, 7, 1, 1), {x, 81, z}, Announce::No);
    }
  ChunkPtr chunk = land.map.GetChunk({0, 0});
  for (auto _ : state) chunk->UpdateTick();
  state.SetItemsProcessed(state.iterations() * 512);
}
BENCHMARK(RandomTicks)->Unit(benchmark::kMicrosecond);

}  // namespace
