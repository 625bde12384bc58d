// How long worlds take to and from disk, beside packing that nobody can do without.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <vector>

#include "core/Deflate.h"
#include "storage/ChunkRecord.h"
#include "storage/ChunkStore.h"
#include "terrain/MapGenerator.h"
#include "world/LightComputer.h"
#include "world/Map.h"

namespace {

constexpr int kSeed = 5;

// A lit piece of natural land in the window, and a folder for it.
struct Land {
  explicit Land(int size) {
    std::filesystem::remove_all(folder);
    map.Init(Bounds2i({0, 0}, {size - 1, size - 1}), Bounds2i::Infinite, kSeed);
    for (int x = 0; x < size; x++) {
      for (int z = 0; z < size; z++) positions.push_back({x, z});
    }
    for (ChunkPtr& chunk : generator.GetChunks(positions)) map.SetChunk(std::move(chunk));
    for (Vector2i position : positions) LightComputer::ComputeLightForChunk(position, Chunklet::DirtyStatus::None);
  }
  ~Land() { std::filesystem::remove_all(folder); }
  std::unique_ptr<MapGenerator> NewGenerator() const {
    return std::make_unique<MapGenerator>(MapGenerator::GeneratorType::CavesAndWood, kSeed, false);
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "tarnwick-bench";
  std::vector<Vector2i> positions;
  Map map;
  const MapGenerator generator{MapGenerator::GeneratorType::CavesAndWood, kSeed, true};
};

void PackARecord(benchmark::State& state) {
  Land land(3);
  const ChunkRecord record(land.map.GetChunk({1, 1}));
  for (auto _ : state) benchmark::DoNotOptimize(RegionFile::Pack(record.ToBytes()));
}
BENCHMARK(PackARecord)->Unit(benchmark::kMicrosecond);

void PackItsBytesAlone(benchmark::State& state) {
  Land land(3);
  const Bytes record = ChunkRecord(land.map.GetChunk({1, 1})).ToBytes();
  for (auto _ : state) benchmark::DoNotOptimize(Deflate::ToZlib(record, 9));
}
BENCHMARK(PackItsBytesAlone)->Unit(benchmark::kMicrosecond);

// All that the main thread does for a world of a thousand changed chunks.
void HandOverAThousandChunks(benchmark::State& state) {
  Land land(32);
  ChunkStore store(land.map, land.folder, land.NewGenerator());
  for (auto _ : state) {
    auto done = store.Save(ChunkStore::Which::All, {});
    state.PauseTiming();
    done.get();
    state.ResumeTiming();
  }
}
BENCHMARK(HandOverAThousandChunks)->Unit(benchmark::kMillisecond)->Iterations(3);

// The 121 chunks that are there when a world opens.
void LoadTheFirstView(benchmark::State& state) {
  Land land(11);
  ChunkStore(land.map, land.folder, land.NewGenerator()).Save(ChunkStore::Which::All, {}).get();
  land.map.Clear();
  land.map.Update();
  for (auto _ : state) {
    ChunkStore store(land.map, land.folder, land.NewGenerator());
    benchmark::DoNotOptimize(store.GetChunks(land.positions));
  }
}
BENCHMARK(LoadTheFirstView)->Unit(benchmark::kMillisecond);

}  // namespace
