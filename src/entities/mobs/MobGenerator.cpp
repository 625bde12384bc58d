/*
 * Fills the map with animals and monsters up to caps that grow with the view distance. New chunks
 * come in through CreaturePass and wait in a locked list until PopulateNewChunks finds them
 * placed; slower passes in GenerateMobs revisit the chunks of the map. Both ways lead to Decorate,
 * which draws a group from the biome's list and tries cells with CanSpawn. Mobs count themselves
 * as they are created and destroyed, and the room left is the cap less that count.
 */
#include "entities/mobs/MobGenerator.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "core/TimeController.h"
#include "core/log/SLogger.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Errors.h"
#include "engine/Mutex.h"
#include "entities/EntityList.h"
#include "entities/mobs/Mob.h"
#include "terrain/BiomeGenBase.h"
#include "world/LightComputer.h"
#include "world/Map.h"

// Those that were made but have not been seen in the window yet.
struct MobGenerator::NewChunks {
  Mutex mutex;
  // Weak, so that waiting here does not keep alive a chunk that is dropped before it is placed.
  std::vector<std::weak_ptr<Chunk>> waiting GUARDED_BY(mutex);
};

namespace {

// The counts are static, shared by all generators.
int& CountOf(CreatureType type) {
  static int monsters = 0, creatures = 0;
  if (type == CreatureType::Monster) return monsters;
  if (type == CreatureType::Creature) return creatures;
  throw NotImplementedError("Only monsters and creatures are counted");
}

// The cap for the loaded chunks. Short view distances get more than their share.
int CapOf(int mobsIn256Chunks) {
  const int radius = OptionsStorage::ChunkletLookRadius();
  const float bonus = radius == 1 ? 2 : radius == 2 ? 1.5f : radius == 3 ? 1.25f : 1;
  const auto side = static_cast<float>(2 * radius + 3);
  // Radius 3 gives a side of 9, and 81 / 256 * 20 * 1.25 is 7.9, so 8 animals. Adding 0.5 rounds
  // to the nearest.
  return static_cast<int>(bonus * (side * side / 256 * static_cast<float>(mobsIn256Chunks)) + 0.5f);
}

const SpawnList& SpawnListOf(const Chunk& chunk, CreatureType type) {
  // One corner column decides for the whole chunk. If Get answers with a biome of another id, the
  // list of None is used.
  const int id = chunk.Biome(0, 0);
  const BiomeGenBase& biome = BiomeGenBase::Get(id);
  return (biome.biomeId == id ? biome : BiomeGenBase::None).GetSpawnableList(type);
}

// Goes down through air and leaves to the first other block and returns the cell above it. A trunk
// gives 0, which Decorate takes as a reason to draw again.
int SurfaceOf(const Chunk& chunk, int x, int z) {
  for (int y = chunk.Height(x, z) - 1; y >= 1; --y) {
    const BlockData cell = chunk.GetBlock(x, y, z);
    if (cell.IsEmpty() || cell.Id() == BlockSet::LEAVES_ID || cell.Id() == BlockSet::LEAVES_JUNGLE_ID) continue;
    return cell.Id() == BlockSet::WOOD_ID ? 0 : y + 1;
  }
  return chunk.Height(x, z);
}

// Finds the lowest two empty cells, one above the other. Wood met on the way up gives 0, and a
// column without such a gap gives its height.
int LowestCaveOf(const Chunk& chunk, int x, int z) {
  const int height = chunk.Height(x, z);
  for (int y = 1; y < height; ++y) {
    const BlockData cell = chunk.GetBlock(x, y, z);
    if (cell.Id() == BlockSet::WOOD_ID) return 0;
    if (cell.IsEmpty() && chunk.GetBlock(x, y + 1, z).IsEmpty()) return y;
  }
  return height;
}

Vector3i DrawCell(const Chunk& chunk, Randomizer& random) {
  const int x = random.Next(Chunk::SIZE_X), z = random.Next(Chunk::SIZE_Z);
  return Chunk::ToWorldPosition(chunk.Position(), {x, MobGenerator::GetSpawnHeight(chunk, random, x, z), z});
}

// One a frame, while the world is still being loaded.
Routine PreloadKinds() {
  for (const MobKind& kind : MobKind::All()) {
    co_await NextFrame();
    Mob::Preload(kind);
  }
}

// Whether no block is where the middle of the body would be, from its feet to its head. It makes room for the others.
bool IsColumnFree(const Map& map, const AABB& body) {
  constexpr float kThin = 0.01f;
  static std::vector<AABB> boxes;
  // A body 0.9 wide gives 0.44 here, so walls that touch only its sides do not count.
  const float aside = body.Size().x / 2 - kThin;
  map.GetCollidingBoundingBoxes(body.Contract(aside, 0, aside), boxes);
  return boxes.empty();
}

}  // namespace

// The caps are worked out once, here. A monster cap of 0 makes each monster pass return at its
// first check.
MobGenerator::MobGenerator(Map& map, TimeController& clock)
    : _map(map),
      _clock(clock),
      _creatureMaxCount(CapOf(20)),
      _monsterMaxCount(Globals::MobType == MobType::Normal ? CapOf(70) : 0),
      _newChunks(std::make_shared<NewChunks>()) {}

void MobGenerator::OnCreated() {
  constexpr int kCreaturePeriod = 400, kMonsterPeriod = 200;
  SLogger::Log("Chunk Load: " + std::to_string(OptionsStorage::ChunkletLookRadius()));
  SLogger::Log(" Friendly Max: " + std::to_string(_creatureMaxCount));
  SLogger::Log("_aggressiveMaxCount: " + std::to_string(_monsterMaxCount));
  Start(PreloadKinds());
  Listen(_clock.Tick, [this] { PopulateNewChunks(); });
  Listen(_clock.TickCustom(kCreaturePeriod), [this] { GenerateMobs(CreatureType::Creature); });
  Listen(_clock.TickCustom(kMonsterPeriod), [this] { GenerateMobs(CreatureType::Monster); });
}

// ---- New land ----

MapGenerator::CreaturePass MobGenerator::CreaturePass() const {
  // Captures the shared list and not the generator, so the pass may still be called after the
  // generator is gone.
  return [chunks = _newChunks](const ChunkPtr& chunk) {
    const MutexLock lock(chunks->mutex);
    chunks->waiting.push_back(chunk);
  };
}

void MobGenerator::PopulateNewChunks() {
  std::vector<ChunkPtr> arrived;
  {
    // Held only while the list is sorted out; the spawning below runs without it, so threads that
    // add chunks need not wait.
    const MutexLock lock(_newChunks->mutex);
    // Chunks that live but are not placed stay for a later tick. Placed ones move to arrived, and
    // those that are gone are dropped.
    std::erase_if(_newChunks->waiting, [&](const std::weak_ptr<Chunk>& waiting) {
      ChunkPtr chunk = waiting.lock();
      if (chunk && !chunk->IsPlaced()) return false;
      if (chunk) arrived.push_back(std::move(chunk));
      return true;
    });
  }
  // Threads make them in any order. Where the cap leaves room for few, the nearest get the animals.
  const Vector2i middle = (_map.MinChunk() + _map.MaxChunk()) / 2;
  const auto rank = [middle](const ChunkPtr& chunk) {
    const Vector2i way = chunk->Position() - middle;
    // The offsets break ties between equally distant chunks, so the order does not depend on which
    // thread was first.
    return std::tuple(way.X * way.X + way.Z * way.Z, way.X, way.Z);
  };
  std::ranges::sort(arrived, {}, rank);
  for (const ChunkPtr& chunk : arrived) Decorate(*chunk, chunk->Randomizer(), CreatureType::Creature);
}

// ---- Passes ----

void MobGenerator::GenerateMobs(CreatureType type) {
  if (GetAvailableGenerationAmount(type) <= 0) return;
  for (const ChunkPtr& chunk : _map.Chunks()) {
    Decorate(*chunk, chunk->Randomizer(), type);
    // Checked after each chunk, because Decorate may have used up the last room.
    if (GetAvailableGenerationAmount(type) <= 0) return;
  }
}

void MobGenerator::Decorate(Chunk& chunk, Randomizer& random, CreatureType type) {
  const SpawnList& list = SpawnListOf(chunk, type);
  if (list.TotalWeight() == 0 || !IsActive()) return;
  const SpawnListEntry& entry = list.GetRandomItemWeighted(random);
  const int group = random.Next(entry.minGroupCount, entry.maxGroupCount + 1);
  // A group of 4 passes with a chance of 1 in 40, so larger groups come less often.
  if (random.NextDouble() > static_cast<double>(1 / (static_cast<float>(group) * 10))) return;

  const MobKind* kind = EntityList::GetMobPrototypeById(entry.mob);
  // These are tries, not mobs: a cell that fails uses one up. A group of 4 gets 5 tries, or 2 if
  // there is room for 2.
  for (int tries = std::min(group + 1, GetAvailableGenerationAmount(type)); kind && tries > 0; --tries) {
    Vector3i cell = DrawCell(chunk, random);
    // Draws a new column once. If that gives 0 as well, CanSpawn judges the cell as it is.
    if (cell.y == 0) cell = DrawCell(chunk, random);
    if (CanSpawn(*kind, cell)) ForceSpawnMob(kind, Vector3i::Map2ScenePosition(cell));
  }
}

int MobGenerator::GetSpawnHeight(const Chunk& chunk, Randomizer& random, int x, int z) {
  return random.Next(3) == 0 ? LowestCaveOf(chunk, x, z) : SurfaceOf(chunk, x, z);
}

bool MobGenerator::CanSpawn(const MobKind& kind, Vector3i cell) const {
  const LivingEntity* player = LivingEntity::LocalPlayer.Get();
  // Without a local player the distance is not tested.
  if (player && cell.DistanceSquared(player->Position3i()) <= MinMobGenerationDistanceSqr) return false;

  AABB body(0, 0, 0, kind.size.width, kind.size.height, kind.size.width);
  body.TranslateEntityBB(Vector3i::Map2ScenePosition(cell));
  // Light and emptiness are judged in the cell at the middle of the body, which for a tall kind is
  // not the cell of its feet.
  const Vector3i middle = Vector3i::Scene2MapPosition(body.Center());
  const int light = LightComputer::GetBlockLightLevel(middle);
  return _map.GetBlockData(middle).IsEmpty() && light >= kind.spawnLight.least && light <= kind.spawnLight.most &&
         IsColumnFree(_map, body);
}

// ---- Beyond the caps ----

Mob* MobGenerator::ForceSpawnMob(const MobKind* kind, Vector3 point) {
  // Going to map cells and back snaps the point to its cell. Neither the cap nor CanSpawn is asked
  // here.
  return kind ? SpawnMobAt(kind->Id(), Vector3i::Map2ScenePosition(Vector3i::Scene2MapPosition(point))) : nullptr;
}

Mob* MobGenerator::SpawnMobAt(std::string_view id, Vector3 feet) {
  // Besides turning away unknown ids, this backs the cast below: only the id of a mob kind gets
  // there.
  if (!EntityList::GetMobPrototypeById(id)) return nullptr;
  auto& mob = static_cast<Mob&>(EntityList::Instance()->Instantiate(id, feet));
  // The mob may already be destroyed when Instantiate returns, so callers must expect null even
  // for a known id.
  return mob.Object().IsDestroyed() ? nullptr : &mob;
}

// ---- Counts and caps ----

int MobGenerator::GetMobCountOnMap(CreatureType type) {
  return CountOf(type);
}

int MobGenerator::GetMaxMobCountOnMap(CreatureType type) const {
  if (type == CreatureType::Monster) return _monsterMaxCount;
  return type == CreatureType::Creature ? _creatureMaxCount : 0;
}

int MobGenerator::GetAvailableGenerationAmount(CreatureType type) const {
  // Can be negative, since ForceSpawnMob goes past the caps; compare it with 0 by order, not by
  // equality.
  return GetMaxMobCountOnMap(type) - GetMobCountOnMap(type);
}

bool MobGenerator::CanInstantiateMob(std::string_view id) const {
  const MobKind* kind = EntityList::GetMobPrototypeById(id);
  // An id that is no mob kind is let through, as the caps do not concern it.
  return !kind || GetAvailableGenerationAmount(kind->CreatureType()) > 0;
}

void MobGenerator::IncrementMobsCount(CreatureType type) {
  ++CountOf(type);
}

void MobGenerator::DecrementMobsCount(CreatureType type) {
  --CountOf(type);
}
