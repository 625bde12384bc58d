/*
 * Keeps a column of cells in step with what is derived from them: counts per section, lists of
 * blocks that act by themselves, and a log from which earlier states can be rebuilt. A block
 * change goes through SetBlock, which swaps the cell first and then corrects the counts and lists
 * by comparing old with new. Entities alternate between records and live objects: Arrive turns
 * records into entities, Leave turns them back. Two allowances shared by all chunks limit how much
 * of this can pile up.
 */
#include "world/Chunk.h"

#include <exception>
#include <utility>

#include "core/NbtMemory.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "world/Block.h"
#include "world/Entity.h"
#include "world/Map.h"
#include "world/blocks/TileEntity.h"

namespace {

// What all chunks take together. Far above what play can make, but a small file can put thousands into each chunk.
class Allowance {
 public:
  // Constexpr so that the constinit objects below are ready before any code runs.
  explicit constexpr Allowance(int64_t most) : _most(most) {}
  bool Take(int64_t amount) {
    // Adds first and checks afterwards, so two threads cannot both claim the last room. With a
    // limit of 10 and 8 taken, Take(3) reaches 11, gives 3 back and fails, while Take(2) succeeds.
    if (_taken.fetch_add(amount) + amount <= _most) return true;
    GiveBack(amount);
    return false;
  }
  void GiveBack(int64_t amount) { _taken -= amount; }

 private:
  const int64_t _most;
  std::atomic<int64_t> _taken = 0;
};

constexpr int64_t kBytesOfABody = 12 << 10;  // about what a creature takes once it lives
constinit Allowance entityBytes(8000 * kBytesOfABody), tileEntityCount(20'000);

int32_t SeedOfMap() {
  const Map* map = Map::Instance();
  if (!map) throw ArgumentError("map", "Chunks need a map");
  return map->Seed();
}

// What an entity stands in, by the point between its feet.
Vector3i ChunkletOf(const Entity& entity) {
  return Chunklet::ToChunkletPosition(Vector3i::Scene2MapPosition(entity.Position()));
}

}  // namespace

// For positions from -512 to 511, x fills bits 21 to 30 and z bits 11 to 20. With map seed 5,
// chunk (0, 0) gets 512 << 21 | 512 << 11 | 5 = 1074790405. The shifts are unsigned, so they
// cannot overflow.
int32_t Chunk::GenerateChunkSeed(int32_t mapSeed, Vector2i position) {
  auto x = static_cast<uint32_t>(position.X + 512), z = static_cast<uint32_t>(position.Z + 512);
  return static_cast<int32_t>(static_cast<uint32_t>(mapSeed) | x << 21 | z << 11);
}

Chunk::Chunk(Vector2i position, ChunkContentPtr content)
    : Chunk(position, std::move(content), GenerateChunkSeed(SeedOfMap(), position)) {}

Chunk::Chunk(Vector2i position, ChunkContentPtr content, int32_t seed)
    : _position(position), _seed(seed), _randomizer(seed), _content(std::move(content)) {
  if (!_content) throw ArgumentError("content", "A chunk needs a content");
  for (int y = 0; y < Map::MaxChunkletY; ++y)
    _chunklets[static_cast<size_t>(y)].reset(new Chunklet(*this, {position.X, y, position.Z}));
  // Writes its counts into the chunklets, so these must exist by now.
  CountCells();
}

// Without content, which is what makes it the stub. It still has chunklets, so GetChunklet works
// on it as on any other.
Chunk::Chunk() : LightCalculated(true) {
  for (int y = 0; y < Map::MaxChunkletY; ++y) _chunklets[static_cast<size_t>(y)].reset(new Chunklet(*this, {0, y, 0}));
}

Chunk::~Chunk() {
  // Those that have come to rest may still be read elsewhere, so leave them alone.
  for (const auto& tileEntity : _tileEntities.Get()) {
    if (tileEntity->OwnerChunk()) tileEntity->Detach();
  }
  // What is left in the list was paid for one by one in AddTileEntity, and what was removed has
  // been given back already.
  tileEntityCount.GiveBack(static_cast<int64_t>(_tileEntities.Get()->size()));
  entityBytes.GiveBack(_entityBytes);
}

// ---- Cells ----

void Chunk::CountCells() {
  std::vector<uint16_t> ticking, shedding;
  std::array<int, 8> solid{}, empty{};
  for (int x = 0; x < SIZE_X; ++x) {
    for (int y = 0; y < SIZE_Y; ++y) {
      for (int z = 0; z < SIZE_Z; ++z) {
        BlockData cell = _content->GetBlock(x, y, z);
        // Sections are 16 cells high: y = 37 belongs to section 2.
        auto section = static_cast<size_t>(y >> 4);
        solid[section] += !cell.IsTransparent();
        const BlockSet::Traits& traits = BlockSet::traits[static_cast<size_t>(cell.Id())];
        empty[section] += !traits.registered;
        if (!traits.randomTicks && !traits.particles) continue;
        const auto index = static_cast<uint16_t>(ChunkContent::IndexOf(x, y, z));
        if (traits.randomTicks) ticking.push_back(index);
        if (traits.particles) shedding.push_back(index);
      }
    }
  }
  for (size_t section = 0; section < solid.size(); ++section) {
    _chunklets[section]->_solidBlocksCount = solid[section];
    _chunklets[section]->_emptyBlocksCount = empty[section];
  }
  // Hands over the whole list in one change instead of adding cell by cell.
  if (!ticking.empty()) _interactableItems.Change([&](auto& items) { items = ticking; });
  if (!shedding.empty()) _needParticlesBlocks.Change([&](auto& items) { items = shedding; });
}

BlockData Chunk::SetBlock(BlockData cell, Vector3i local) {
  // As unsigned, a negative height becomes huge, so one comparison covers both ends. x and z are
  // not checked; they must be 0 to 15.
  if (static_cast<unsigned>(local.y) >= SIZE_Y || !_content) return BlockData::Stub();
  BlockData old = Exchange(cell, ChunkContent::IndexOf(local.x, local.y, local.z));

  Chunklet& section = GetChunklet(local.y >> 4);
  // The difference of two bools is -1, 0 or 1: glass replaced by stone gives 1 - 0, one solid
  // block more.
  if (int more = old.IsTransparent() - cell.IsTransparent()) section._solidBlocksCount += more;
  if (int more = cell.IsEmpty() - old.IsEmpty()) section._emptyBlocksCount += more;
  // The lists depend on the id alone, so a change of metadata leaves them as they are.
  if (cell.Id() != old.Id()) ListBlock(local, old, cell);
  WasChanged = true;
  return old;
}

BlockData Chunk::Exchange(BlockData cell, int index) {
  std::unique_lock lock(_rememberedMutex, std::defer_lock);
  // The mutex is taken only while a moment is remembered. Swap and log entry then count as one
  // step for Remembered, which holds the same mutex.
  if (_momentsRemembered.load(std::memory_order_relaxed) > 0) lock.lock();
  std::atomic<uint32_t>& word = _content->Blocks[static_cast<size_t>(index)];
  BlockData old = BlockData::FromBits(word.exchange(cell.Bits(), std::memory_order_relaxed));
  if (lock) _rebuilt.emplace_back(index, old);
  return old;
}

void Chunk::ListBlock(Vector3i local, BlockData old, BlockData cell) {
  const BlockSet::Traits& was = BlockSet::traits[static_cast<size_t>(old.Id())];
  const BlockSet::Traits& is = BlockSet::traits[static_cast<size_t>(cell.Id())];
  const auto index = static_cast<uint16_t>(ChunkContent::IndexOf(local.x, local.y, local.z));
  auto change = [&](SharedList<uint16_t>& list, bool wasListed, bool isListed) {
    if (wasListed) list.RemoveFirst([&](uint16_t other) { return other == index; });
    if (isListed) list.Add(index);
  };
  change(_interactableItems, was.randomTicks, is.randomTicks);
  change(_needParticlesBlocks, was.particles, is.particles);
}

size_t Chunk::Remember() {
  std::lock_guard lock(_rememberedMutex);
  ++_momentsRemembered;
  // Entries from this index on are changes made after this moment.
  return _rebuilt.size();
}

ChunkContentPtr Chunk::Remembered(size_t moment) {
  ChunkContentPtr copy = ChunkContent::Create();
  copy->Biomes = _content->Biomes;
  std::lock_guard lock(_rememberedMutex);
  for (int i = 0; i < BLOCKS_COUNT; ++i) copy->SetBlock(_content->GetBlock(i), i);
  // Undoes the changes from the newest back to the moment, so the oldest entry for a cell is
  // written last and wins. If a cell went from stone to dirt to air, dirt is put back first, then
  // stone.
  for (size_t i = _rebuilt.size(); i-- > moment;) copy->SetBlock(_rebuilt[i].second, _rebuilt[i].first);
  return copy;
}

void Chunk::Forget() {
  std::lock_guard lock(_rememberedMutex);
  // Other moments are indexes into the same log, so it can be emptied only after the last of them
  // is forgotten.
  if (--_momentsRemembered == 0) _rebuilt.clear();
}

void Chunk::UpdateTick() {
  for (uint16_t index : InteractableItems()) {
    const BlockData cell = _content->GetBlock(index);
    const bool isThere =
        BlockSet::traits[static_cast<size_t>(cell.Id())].randomTicks;  // no earlier tick has replaced it
    if (isThere) cell.Block()->UpdateTick(*Map::Instance(), ToWorldPosition(_position, ChunkContent::PlaceOf(index)));
  }
}

void Chunk::GenerateParticles(Vector3i playerPosition) {
  constexpr int kFarthest = 16;
  for (uint16_t index : NeedParticlesBlockList()) {
    const Vector3i position = ToWorldPosition(_position, ChunkContent::PlaceOf(index));
    const Block* block = _content->GetBlock(index).Block();
    // The cell may have changed since it was listed, and air has no block. The distance must be
    // below 16: an offset of (10, 10, 7) gives 249 and passes, (16, 0, 0) gives 256 and does not.
    if (block && position.DistanceSquared(playerPosition) < kFarthest * kFarthest)
      block->GenerateParticle(*Map::Instance(), position);
  }
}

// ---- Entities ----

void Chunk::AddEntity(Entity& entity) {
  if (!IsStub()) _entities.Add(&entity);
}

void Chunk::RemoveEntity(Entity& entity) {
  if (IsStub()) return;
  _entities.RemoveFirst([&](const Entity* other) { return other == &entity; });
  bool hasMobs = false;
  for (const Entity* other : Entities()) hasMobs |= other->Type().Is(EntityType::Mob);
  // Looks at who remains, not at who left: the flag is raised whenever no mob is left in the list.
  if (!hasMobs) WasChanged = true;
}

void Chunk::KeepEntities(Records records) {
  std::lock_guard lock(_recordsMutex);
  int lost = 0;
  for (auto& record : records) {
    // The charge is the body plus the record's own size. It stays with the chunk until its
    // destructor, even after the records have become entities. Records must not be null.
    const int64_t bytes = kBytesOfABody + static_cast<int64_t>(MemoryOf(*record));
    if (entityBytes.Take(bytes)) {
      _entityBytes += bytes;
      _entityRecords.push_back(std::move(record));
    } else {
      ++lost;
    }
  }
  if (lost > 0) Log::Error(std::to_string(lost) + " entities too many are lost in chunk " + _position.ToString());
}

// Live entities come first, then the records still waiting. An entity that gives no record is left
// out.
Chunk::Records Chunk::EntityRecords() const {
  Records records;
  for (const Entity* entity : Entities()) {
    RunGuarded([&] {
      if (auto record = entity->Record()) records.push_back(std::move(record));
    });
  }
  std::lock_guard lock(_recordsMutex);
  records.insert(records.end(), _entityRecords.begin(), _entityRecords.end());
  return records;
}

void Chunk::Arrive() {
  _isAlive = true;
  for (const auto& tileEntity : TileEntities()) tileEntity->Attach(this, tileEntity->Local());
  if (!Entity::Restore) return;  // they go on waiting

  Records records;
  {
    std::lock_guard lock(_recordsMutex);
    // Takes the records out, so that EntityRecords does not report them beside their live
    // entities, and so that the mutex is free while Restore runs.
    records.swap(_entityRecords);
  }
  for (const auto& record : records) {
    // Caught inside the loop, so a bad record costs one entity and not those after it.
    try {
      Entity* entity = Entity::Restore(*record, *this);
      if (entity && !IsInView(*entity)) entity->Disable();
    } catch (const std::exception& error) {
      Log::Error("An entity of chunk " + _position.ToString() + " is lost: " + error.what());
    }
  }
}

void Chunk::Leave() {
  _isAlive = false;
  // Must come before Dispose, while the entities can still be recorded, and before the lock below,
  // since EntityRecords locks the same mutex. The result includes the waiting records, hence the
  // assignment instead of appending.
  Records records = EntityRecords();
  {
    std::lock_guard lock(_recordsMutex);
    _entityRecords = std::move(records);
  }
  // Held in a variable because both iterators must come from the same list.
  auto entities = Entities();
  for (auto entity = entities->rbegin(); entity != entities->rend(); ++entity) (*entity)->Dispose();
  for (const auto& tileEntity : TileEntities()) tileEntity->Detach();
}

void Chunk::OnViewChanged(int section) {
  // The bit is set before the map is told, so that it is there when EnableEntities looks. The
  // chunk must be owned by a shared_ptr, or shared_from_this throws.
  _sectionsInMotion |= static_cast<uint8_t>(1 << section);
  if (Map* map = Map::Instance()) map->SettleLater(shared_from_this());
}

void Chunk::EnableEntities() {
  // Reads and clears in one step; a bit set after this waits for the next call.
  unsigned moved = _sectionsInMotion.exchange(0);
  if (!moved) return;
  for (Entity* entity : Entities()) {
    int section = ChunkletOf(*entity).y;
    if (static_cast<unsigned>(section) >= Map::MaxChunkletY || !(moved >> section & 1)) continue;
    // Asks for the present state, since a section may have come and gone again since its bit was
    // set.
    if (IsInView(*entity)) {
      entity->Enable();
    } else {
      entity->Disable();
    }
  }
}

bool Chunk::IsInView(const Entity& entity) const {
  // A negative section turns into a huge index and fails the check below, so entities above or
  // below the column are out of view.
  auto section = static_cast<size_t>(ChunkletOf(entity).y);
  return section < _chunklets.size() && _chunklets[section]->IsNearPlayer();
}

// ---- Tile entities ----

void Chunk::AddTileEntity(std::shared_ptr<TileEntity> tileEntity, Vector3i position) {
  if (!tileEntity) throw ArgumentError("tileEntity");
  Vector3i local = ToLocalPosition(position);
  // The block has to be in its cell before its tile entity is added.
  if (IsStub() || !GetBlock(local).HasTileEntity()) return;
  // The old one goes first and gives its place in the allowance back, so a replacement needs no
  // spare one.
  if (auto old = GetChunkBlockTileEntity(position)) RemoveTileEntity(*old);
  if (!tileEntityCount.Take(1)) return;
  tileEntity->Attach(this, local);
  _tileEntities.Add(std::move(tileEntity));
}

void Chunk::RemoveTileEntity(TileEntity& tileEntity) {
  // Stops if it was not listed, so its place is given back only once. The caller must hold the
  // tile entity, as it is used after the list has let go of it.
  if (!_tileEntities.RemoveFirst([&](const auto& other) { return other.get() == &tileEntity; })) return;
  tileEntity.Detach();
  tileEntityCount.GiveBack(1);
}

std::shared_ptr<TileEntity> Chunk::GetChunkBlockTileEntity(Vector3i position) const {
  Vector3i local = ToLocalPosition(position);
  for (const auto& tileEntity : TileEntities()) {
    if (tileEntity->Local() == local) return tileEntity;
  }
  return nullptr;
}
