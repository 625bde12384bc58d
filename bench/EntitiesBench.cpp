// What 200 creatures of all kinds cost that chase the player or run from the player in the hills at night: a tick and a
// frame, each of which may take 1 ms; beside the least that any movement needs, which is to read the cells that each of
// them touches. And a pass of the spawner, which may take as long.
//
//   EntitiesBench --benchmark_filter=Tick
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/TimeController.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/scene/SceneObject.h"
#include "entities/EntityList.h"
#include "entities/mobs/Mob.h"
#include "entities/mobs/MobGenerator.h"
#include "player/Player.h"
#include "world/Block.h"
#include "world/LightComputer.h"
#include "world/Map.h"
#include "world/blocks/BlockIds.h"

namespace {

constexpr int kCreatures = 200, kRadius = 5;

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

Vector3 Above(int x, int z) {
  return Vector3(-x, GroundAt(x, z), z);
}

class Hills {
 public:
  explicit Hills(int creatures = kCreatures) {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    map.Init(Bounds2i({0, 0}, kRadius), Bounds2i::Infinite, 0);
    for (int x = -kRadius; x <= kRadius; ++x)
      for (int z = -kRadius; z <= kRadius; ++z) map.SetChunk(MakeLand({x, z}));
    map.Update();
    clock.Init(TimeController::NightStart);
    LightComputer::SetSkyLightOffset(-11);
    LivingEntity::IsAttackOnPlayerDisabled = true;
    SceneObject::Create("EntityList").Add<EntityList>();
    _player = &Player::Make();
    _player->Restore({.position = Above(0, 0)});
    for (size_t i = 0; std::ssize(_mobs) < creatures; ++i) {
      const MobKind& kind = MobKind::All()[i % MobKind::All().size()];
      if (kind.Id() == "Creeper" || kind.type->Is(MobTypes::Wolf)) continue;  // they would thin the crowd
      _mobs.emplace_back(MobGenerator::SpawnMobAt(kind.Id(), Above(Random::Int(-20, 20), Random::Int(-20, 20))));
    }
    for (int i = 0; i < 200; ++i) Play();
  }
  ~Hills() {
    Engine::Stop();
    LightComputer::SetSkyLightOffset(0);
  }

  // The player walks round in a circle, and everybody is angry with him or afraid of him. Who has got away comes back.
  void StirUp() {
    const float angle = static_cast<float>(clock.Ticks()) * 0.012f;
    _player->SetPosition(Above(static_cast<int>(12 * std::sin(angle)), static_cast<int>(12 * std::cos(angle))));
    clock.Init(TimeController::NightStart + (clock.Ticks() - TimeController::NightStart) % 8000);
    for (Mob* mob : Mobs()) {
      mob->SetRevengeTarget(_player);
      mob->SetHealth(mob->MaxHealth());
      if (mob->GetDistanceSqr(Above(0, 0)) > 40 * 40) mob->SetPosition(Above(Random::Int(-9, 9), Random::Int(-9, 9)));
    }
  }
  void Tick() { clock.Advance(1.0f / TimeController::TickPerSecond); }
  void Play() {
    StirUp();
    Tick();
    Engine::RunFrame();
  }

  std::vector<Mob*> Mobs() const {
    std::vector<Mob*> alive;
    for (const Handle<Mob>& mob : _mobs) {
      if (mob && mob->IsEntityAlive()) alive.push_back(mob.Get());
    }
    return alive;
  }
  void Count(benchmark::State& state) const {
    const std::vector<Mob*> mobs = Mobs();
    state.counters["alive"] = static_cast<double>(mobs.size());
    state.counters["running"] = static_cast<double>(std::ranges::count_if(mobs, &Mob::MoveStrafing));
  }

  Map map;
  TimeController clock;

 private:
  Player* _player;
  std::vector<Handle<Mob>> _mobs;
};

void TickOfCreatures(benchmark::State& state) {
  Hills hills;
  for (auto _ : state) {
    hills.Tick();
    state.PauseTiming();
    for (int i = 0; i < 3; ++i) Engine::RunFrame();  // so that they turn and change chunks
    hills.StirUp();
    state.ResumeTiming();
  }
  hills.Count(state);
}
BENCHMARK(TickOfCreatures)->Unit(benchmark::kMicrosecond);

void FrameOfCreatures(benchmark::State& state) {
  Hills hills;
  int frame = 0;
  for (auto _ : state) {
    Engine::RunFrame();
    if (++frame % 3 != 0) continue;
    state.PauseTiming();
    hills.StirUp();
    hills.Tick();
    state.ResumeTiming();
  }
  hills.Count(state);
}
BENCHMARK(FrameOfCreatures)->Unit(benchmark::kMicrosecond);

// Over 121 chunks, with room for all who want to come.
void SpawningPass(benchmark::State& state) {
  Hills hills(0);
  auto& generator = SceneObject::Create("Mobs").Add<MobGenerator>(hills.map, hills.clock);
  double spawned = 0;
  for (auto _ : state) {
    generator.GenerateMobs(CreatureType::Monster);
    state.PauseTiming();
    spawned += MobGenerator::GetMobCountOnMap(CreatureType::Monster);
    for (const ChunkPtr& chunk : hills.map.Chunks())
      for (Entity* entity : chunk->Entities()) entity->Dispose();
    Engine::RunFrame();
    state.ResumeTiming();
  }
  state.counters["spawned"] = {spawned, benchmark::Counter::kAvgIterations};
}
BENCHMARK(SpawningPass)->Unit(benchmark::kMicrosecond);

void CellsThatTheyTouch(benchmark::State& state) {
  Hills hills;
  const Map& map = hills.map;
  const std::vector<Mob*> mobs = hills.Mobs();
  for (auto _ : state) {
    int solid = 0;
    for (const Mob* mob : mobs) {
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
