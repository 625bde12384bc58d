// What 200 sheep cost that walk about in the hills: a tick, which may take 4 ms, and the frames between; beside the
// least that any movement needs, which is to read the cells that each of them touches.
//
//   EntitiesBench --benchmark_filter=Tick
#include <benchmark/benchmark.h>

#include <cmath>
#include <vector>

#include "core/TimeController.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"
#include "entities/EntityList.h"
#include "entities/mobs/Mob.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"

namespace {

constexpr int kSheep = 200, kRadius = 3;

int GroundAt(int x, int z) {
  return static_cast<int>(62 + 5 * std::sin(static_cast<float>(x) * 0.11f) * std::cos(static_cast<float>(z) * 0.07f));
}

ChunkPtr MakeLand(Vector2i chunk) {
  ChunkContentPtr content = ChunkContent::Create();
  for (int x = 0; x < 16; ++x) {
    for (int z = 0; z < 16; ++z) {
      const int ground = GroundAt(chunk.X * 16 + x, chunk.Z * 16 + z);
      for (int y = 0; y < Map::MaxBlockY; ++y) {
        const bool isAir = y >= ground;
        content->SetBlock(BlockData(isAir ? BlockSet::AIR_ID : BlockSet::STONE_ID, 0, isAir ? 15 : 1, 1), x, y, z);
      }
      content->SetHeight(x, z, ground);
    }
  }
  return std::make_shared<Chunk>(chunk, std::move(content));
}

class Hills {
 public:
  Hills() {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    _map.Init(Bounds2i({0, 0}, kRadius), Bounds2i::Infinite, 0);
    for (int x = -kRadius; x <= kRadius; ++x)
      for (int z = -kRadius; z <= kRadius; ++z) _map.SetChunk(MakeLand({x, z}));
    _map.Update();
    SceneObject::Create("EntityList").Add<EntityList>();
    for (int i = 0; i < kSheep; ++i) {
      const int x = Random::Int(-30, 30), z = Random::Int(-30, 30);
      const Vector3 place(-x, static_cast<float>(GroundAt(x, z)), z);
      sheep.push_back(static_cast<Mob*>(&EntityList::Instance()->Instantiate("Sheep", place)));
    }
    for (int i = 0; i < 30; ++i) Frame();
  }
  ~Hills() { Engine::Stop(); }

  // Everyone is always on the way to somewhere.
  void Tick() {
    for (Mob* mob : sheep) {
      if (mob->PathNavigate().NoPath())
        mob->PathNavigate().TryMoveToXYZ({Random::Int(-30, 30), 62, Random::Int(-30, 30)}, 0.23f);
    }
    _clock.Advance(0.05f);
  }
  void Frame() {
    _clock.Advance(Time::FrameSeconds());
    Engine::RunFrame();
  }

  std::vector<Mob*> sheep;

 private:
  Map _map;
  TimeController _clock;
};

void TickOfWalkingSheep(benchmark::State& state) {
  Hills hills;
  int frame = 0;
  for (auto _ : state) {
    hills.Tick();
    if (++frame % 3 != 0) continue;
    state.PauseTiming();
    Engine::RunFrame();  // so that they turn and change chunks
    state.ResumeTiming();
  }
  float moving = 0;
  for (const Mob* mob : hills.sheep) moving += mob->Motion.x != 0 || mob->Motion.z != 0;
  state.counters["walking"] = moving;
}
BENCHMARK(TickOfWalkingSheep)->Unit(benchmark::kMicrosecond);

void FrameOfWalkingSheep(benchmark::State& state) {
  Hills hills;
  for (int i = 0; i < 60; ++i) {
    hills.Tick();
    Engine::RunFrame();
  }
  for (auto _ : state) Engine::RunFrame();
}
BENCHMARK(FrameOfWalkingSheep)->Unit(benchmark::kMicrosecond);

void CellsThatTheyTouch(benchmark::State& state) {
  Hills hills;
  const Map& map = *Map::Instance();
  for (auto _ : state) {
    int solid = 0;
    for (const Mob* mob : hills.sheep) {
      const Vector3i feet = mob->Position3i();
      for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z)
          for (int y = -1; y <= 2; ++y) solid += !map.GetBlockData(feet + Vector3i(x, y, z)).IsEmpty();
    }
    benchmark::DoNotOptimize(solid);
  }
}
BENCHMARK(CellsThatTheyTouch)->Unit(benchmark::kMicrosecond);

}  // namespace
