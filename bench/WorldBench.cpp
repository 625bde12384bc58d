// What the voxel world costs, each beside the same work on plain arrays: the ratio holds on any machine.
//
//   WorldBench --benchmark_filter=Torch
#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <memory>
#include <vector>

#include "core/maths/Randomizer.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/RayBoxCollision.h"
#include "world/blocks/BlockIds.h"

namespace {

// ---- Land with hills, cliffs, caves that open to the sky, trees, and one large dark hollow ----

constexpr int kHollowFrom = 8, kHollowTo = 30;

// The waves add at most 10 to 62 and the cliffs another 6, so the ground stays between 52 and 78.
// That is above the hollow, which ends below 30, and far under the top of the land at 128.
int GroundAt(int x, int z) {
  float hills = 62 + 7 * std::sin(x * 0.11f) * std::cos(z * 0.07f) + 3 * std::sin(x * 0.31f + z * 0.23f);
  return static_cast<int>(hills) + (std::sin(x * 0.05f - z * 0.09f) > 0.8f ? 6 : 0);
}

// The hollow lies under every column. Caves begin at 35, so the five layers from 30 to 34 stay
// stone and no daylight finds a way down into the hollow.
bool IsCave(int x, int y, int z) {
  if (y >= kHollowFrom && y < kHollowTo) return true;
  return y > 34 && std::sin(x * 0.17f + y * 0.1f) + std::sin(y * 0.23f - z * 0.13f) + std::sin(z * 0.19f) > 1.9f;
}

// Each column is filled from the top down, because a cell's light depends on whether something
// solid was already met above it. With ground at 60 and no cave below it, 60 and up are air with
// light 15, the stone at 59 sets the height to 60, and all beneath gets 1. The cell at 0 is never
// air, so no column ends with height 0.
ChunkPtr MakeLand(Vector2i chunk) {
  ChunkContentPtr content = ChunkContent::Create();
  auto put = [&](int id, int x, int y, int z, int sky) { content->SetBlock(BlockData(id, 0, sky, 1), x, y, z); };
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      int mapX = chunk.X * 16 + x, mapZ = chunk.Z * 16 + z, ground = GroundAt(mapX, mapZ), height = 0;
      for (int y = 127; y >= 0; --y) {
        bool isAir = y > 0 && (y >= ground || IsCave(mapX, y, mapZ));
        if (!isAir && height == 0) height = y + 1;
        put(isAir ? BlockSet::AIR_ID : BlockSet::STONE_ID, x, y, z, height == 0 ? 15 : 1);
      }
      content->SetHeight(x, z, height);
    }
  }
  // The seed comes from the chunk's position alone, so a second call for the same chunk grows the
  // same trees. LightOfNaturalChunk counts on that when it builds its unlit copies.
  Randomizer random(chunk.GetHashCode());
  for (int tree = 0; tree < 4; ++tree) {
    // Even a trunk at 13 has a crown that reaches no farther than 15, so a tree never leaves its
    // chunk. The ground is the present height, so a later tree may stand on an earlier crown.
    int x = random.Next(3, 13), z = random.Next(3, 13), ground = content->Height(x, z);
    for (int dx = -2; dx <= 2; ++dx) {
      for (int dz = -2; dz <= 2; ++dz) {
        // With ground at 60 on flat land, 60 to 63 become shaded air, 64 and 65 leaves, and the
        // height 66. Where the land beside the trunk is higher, both loops start at its height and
        // leave the slope whole.
        int height = content->Height(x + dx, z + dz);
        for (int y = height; y < ground + 4; ++y) put(BlockSet::AIR_ID, x + dx, y, z + dz, 0);
        for (int y = std::max(ground + 4, height); y < ground + 6; ++y) put(BlockSet::LEAVES_ID, x + dx, y, z + dz, 1);
        content->SetHeight(x + dx, z + dz, std::max(height, ground + 6));
      }
    }
    // The trunk comes after the crown, whose loop has just filled this column with air too.
    for (int y = ground; y < ground + 4; ++y) put(BlockSet::WOOD_ID, x, y, z, 1);
  }
  return std::make_shared<Chunk>(chunk, std::move(content));
}

// A land of 5 x 5 chunks around {0, 0}, so that the chunk in the middle has neighbours on all
// sides. The chunks must be in the map before their chunklets are enabled, and Update comes last.
// The light is still the rough 15 or 1 from MakeLand until Light is called.
struct Land {
  Map map;
  Land() {
    map.Init(Bounds2i({0, 0}, 2), Bounds2i::Infinite, 0);
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) map.SetChunk(MakeLand({x, z}));
    for (const ChunkPtr& chunk : map.Chunks())
      for (int y = 0; y < 8; ++y) chunk->GetChunklet(y).Enable();
    map.Update();
  }
  void Light() {
    for (const ChunkPtr& chunk : map.Chunks())
      LightComputer::ComputeLightForChunk(chunk->Position(), Chunklet::DirtyStatus::LightDirty);
  }
  // The height is one above the topmost block, so this is the free cell that stands on it. The
  // mask also works left of zero: -1 & 15 is 15, the last column of the chunk before.
  Vector3i OnTheGround(int x, int z) const {
    return {x, map.GetChunk(Chunk::ToChunkPosition(Vector3i(x, 0, z)))->Height(x & 15, z & 15), z};
  }
};

// ---- The same on plain arrays ----

constexpr int kSide = 48;

// 3 x 3 chunks as a program with one thread, one kind of light and nobody to tell would keep them.
struct PlainLand {
  std::vector<uint32_t> cells = std::vector<uint32_t>(kSide * kSide * 128);
  std::vector<uint8_t> light = std::vector<uint8_t>(kSide * kSide * 128);
  std::array<int, kSide * kSide> heights{};

  // Steps along z are 1 apart, along y 48 and along x 6144. The ways in Spread are these same
  // distances and must change with this layout.
  static int At(int x, int y, int z) { return (x * 128 + y) * kSide + z; }
  bool IsOpaque(int index) const { return cells[static_cast<size_t>(index)] & BlockData::SolidBlockMask; }

  // Columns -16 to 31 of the map become 0 to 47 here, so chunk {0, 0} lies at 16 to 31 and has one
  // chunk around it on each side. Only the light of the sky is copied.
  explicit PlainLand(const Map& map) {
    for (int x = 0; x < kSide; ++x) {
      for (int z = 0; z < kSide; ++z) {
        Vector3i column(x - 16, 0, z - 16);
        heights[static_cast<size_t>(x * kSide + z)] =
            map.GetChunk(Chunk::ToChunkPosition(column))->Height(column.x & 15, column.z & 15);
        for (int y = 0; y < 128; ++y) {
          BlockData cell = map.GetBlockData(column.x, y, column.z);
          cells[static_cast<size_t>(At(x, y, z))] = cell.Bits();
          light[static_cast<size_t>(At(x, y, z))] = static_cast<uint8_t>(cell.SkyLight());
        }
      }
    }
  }

  // Goes outwards in rounds: level is what the neighbours of the shining cells get, one less in
  // each round, and the last level written is 2. As levels only fall, the first value a cell gets
  // here is its brightest. No index is checked, so callers must start far enough inside: from 16
  // to 31 at level 14 there are 13 rounds, which reach 3 to 44. The list is used up, so it must be
  // filled anew for each call.
  void Spread(std::vector<int>& shining, int level) {
    constexpr int kWays[] = {1, -1, 128 * kSide, -128 * kSide, kSide, -kSide};
    std::vector<int> next;
    for (; level > 1; --level) {
      next.clear();
      for (int place : shining) {
        for (int way : kWays) {
          int to = place + way;
          if (IsOpaque(to) || light[static_cast<size_t>(to)] >= level) continue;
          light[static_cast<size_t>(to)] = static_cast<uint8_t>(level);
          next.push_back(to);
        }
      }
      shining.swap(next);
    }
  }
};

// ---- Light ----

void LightOfNaturalChunk(benchmark::State& state) {
  Land land;
  ChunkPtr chunk = land.map.GetChunk({0, 0});
  std::vector<std::pair<ChunkPtr, ChunkPtr>> unlit;  // and how they were
  for (const ChunkPtr& each : land.map.Chunks()) unlit.emplace_back(each, MakeLand(each->Position()));
  for (auto _ : state) {
    state.PauseTiming();
    // Light can cross the borders of chunks, so all 25 are put back, not just the one that is
    // measured. Otherwise later rounds would find part of the work done.
    for (auto& [each, before] : unlit)
      for (int i = 0; i < Chunk::BLOCKS_COUNT; ++i) each->Content()->SetBlock(before->Content()->GetBlock(i), i);
    chunk->LightCalculated = false;
    state.ResumeTiming();
    LightComputer::ComputeLightForChunk({0, 0}, Chunklet::DirtyStatus::LightDirty);
  }
}
BENCHMARK(LightOfNaturalChunk)->Unit(benchmark::kMicrosecond);

void LightOfNaturalChunk_Plain(benchmark::State& state) {
  Land land;
  // Taken before any light is computed, so it holds the same start as the map's benchmark.
  const PlainLand unlit(land.map);
  PlainLand plain = unlit;
  std::vector<int> shining;
  for (auto _ : state) {
    state.PauseTiming();
    plain.light = unlit.light;
    state.ResumeTiming();
    shining.clear();
    for (int x = 16; x < 32; ++x) {
      for (int z = 16; z < 32; ++z) {
        // Only open cells beside a higher column can light anything that is not open itself. With
        // own height 60 and a neighbour of 64, the cells 60 to 63 shine; on flat ground none do.
        // The level below is 14, one less than the open sky's 15.
        int own = plain.heights[static_cast<size_t>(x * kSide + z)], highest = own;
        for (int side : {1, -1, kSide, -kSide})
          highest = std::max(highest, plain.heights[static_cast<size_t>(x * kSide + z + side)]);
        for (int y = own; y < highest; ++y) shining.push_back(PlainLand::At(x, y, z));
      }
    }
    plain.Spread(shining, 14);
    benchmark::DoNotOptimize(plain.light.data());
  }
}
BENCHMARK(LightOfNaturalChunk_Plain)->Unit(benchmark::kMicrosecond);

// Each round places and removes, so the next one finds the cell free again. The dirty chunklets
// are taken and finished within the measured time, so none are carried over into the next round.
void PlaceAndRemove(benchmark::State& state, int id, Vector3i position, Land& land) {
  std::vector<DirtyChunklet> dirty;
  BlockData cell(id, 0, 0, 0);
  for (auto _ : state) {
    land.map.SetBlockAndRecompute(cell, position, Announce::Yes);
    land.map.RemoveBlock(position);
    Chunklet::TakeDirty(dirty);
    for (const auto& [chunklet, build] : dirty) chunklet->FinishBuild(build, false);
  }
}

// Both together; each must stay below 50 µs.
void PlaceAndRemoveInTheOpen(benchmark::State& state) {
  Land land;
  land.Light();
  PlaceAndRemove(state, BlockSet::STONE_ID, land.OnTheGround(8, 8), land);
}
BENCHMARK(PlaceAndRemoveInTheOpen)->Unit(benchmark::kMicrosecond);

// Both together; each must stay below 2 ms.
void PlaceAndRemoveTorchInDarkCave(benchmark::State& state) {
  Land land;
  land.Light();
  // The middle of the hollow is 19, with room on all sides, so the torch's light spreads nearly
  // unhindered.
  PlaceAndRemove(state, BlockSet::TORCH_ID, {8, (kHollowFrom + kHollowTo) / 2, 8}, land);
}
BENCHMARK(PlaceAndRemoveTorchInDarkCave)->Unit(benchmark::kMicrosecond);

void TorchInDarkCave_Plain(benchmark::State& state) {
  Land land;
  PlainLand plain(land.map);
  std::vector<int> shining;
  for (auto _ : state) {
    state.PauseTiming();
    // Everything starts as dark as the hollow, or the light of the round before would stop the
    // spreading at once.
    std::ranges::fill(plain.light, 1);
    state.ResumeTiming();
    // Column 24 here is column 8 of the map. Level 13 gives 12 rounds, from 12 to 36 sideways,
    // well inside the 48. Only the placing is done here, without the removal.
    shining.assign({PlainLand::At(24, (kHollowFrom + kHollowTo) / 2, 24)});
    plain.Spread(shining, 13);
    benchmark::DoNotOptimize(plain.light.data());
  }
}
BENCHMARK(TorchInDarkCave_Plain)->Unit(benchmark::kMicrosecond);

// ---- Reads ----

// A walk whose steps are short, as those of light, collisions and creatures are; it crosses borders of chunks.
std::vector<Vector3i> Walk() {
  std::vector<Vector3i> walk;
  // A fixed seed, so that the map and the plain array are read at the same places in the same
  // order.
  Randomizer random(5);
  Vector3i place(0, 64, 0);
  for (int i = 0; i < 4096; ++i) {
    place += Vector3i::Directions[static_cast<size_t>(random.Next(6))];
    // Keeps x and z within -14 to 14, which the plain array holds as 2 to 30, and y within 34 to
    // 94. A step beyond starts again in the middle.
    if (std::abs(place.x) > 14 || std::abs(place.z) > 14 || std::abs(place.y - 64) > 30) place = {0, 64, 0};
    walk.push_back(place);
  }
  return walk;
}

void ReadCells(benchmark::State& state) {
  Land land;
  auto walk = Walk();
  for (auto _ : state) {
    int sum = 0;
    for (Vector3i place : walk) sum += land.map.GetBlockData(place).Id();
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(walk.size()));
}
BENCHMARK(ReadCells);

void ReadCells_Plain(benchmark::State& state) {
  Land land;
  PlainLand plain(land.map);
  auto walk = Walk();
  for (auto _ : state) {
    int sum = 0;
    for (Vector3i place : walk) {
      auto index = static_cast<size_t>(PlainLand::At(place.x + 16, place.y, place.z + 16));
      sum += BlockData::FromBits(plain.cells[index]).Id();
    }
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(walk.size()));
}
BENCHMARK(ReadCells_Plain);

// ---- Rays ----

constexpr float kReach = 8;

void RayThroughOpenLand(benchmark::State& state) {
  Land land;
  // Starts 9 above the ground and falls about 3.4 over the reach of 8.
  Ray ray{Vector3i::Map2ScenePosition(land.OnTheGround(8, 8) + Vector3i::Up * 9), Normalized(Vector3(1, -0.6f, 0.8f))};
  for (auto _ : state) benchmark::DoNotOptimize(RayBoxCollision::Cast(land.map, ray, kReach));
}
BENCHMARK(RayThroughOpenLand);

// The steps alone: as many cells, each read from a plain array.
void RayThroughOpenLand_Plain(benchmark::State& state) {
  Land land;
  PlainLand plain(land.map);
  Vector3 origin(24, 90, 24), direction = Normalized(Vector3(1, -0.6f, 0.8f));
  // Keeps the compiler from working out the ray's path beforehand.
  benchmark::DoNotOptimize(direction);
  for (auto _ : state) {
    uint32_t found = 0;
    // Half steps over a reach of 8 make 16 reads when nothing is met.
    for (float far = 0; far < kReach && !found; far += 0.5f) {
      Vector3 point = origin + direction * far;
      auto index = PlainLand::At(static_cast<int>(point.x), static_cast<int>(point.y), static_cast<int>(point.z));
      found = plain.cells[static_cast<size_t>(index)] >> 24;
    }
    benchmark::DoNotOptimize(found);
  }
}
BENCHMARK(RayThroughOpenLand_Plain);

}  // namespace
