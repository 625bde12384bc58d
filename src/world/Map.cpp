/*
 * Publishes the loaded chunks as an unchanging window that each change copies, edits and swaps in
 * whole, so a reader works on the one it fetched however long it takes. Cell reads avoid the
 * window's lock through chunks kept by each thread, which hold while the generation number stays
 * the same; each swap raises it. Chunks that enter or leave are queued, and Update brings them to
 * life or to rest according to their state at that time.
 */
#include "world/Map.h"

#include <limits>
#include <utility>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "world/Block.h"
#include "world/blocks/TileEntity.h"

namespace {

std::atomic<Map*> instance = nullptr;

const ChunkPtr kNoChunk;

// Before Init the window holds one place that no position reaches.
constexpr Vector2i kNowhere{std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::min()};

// Each thread keeps some of the chunks that it has read, one for each parity of x and z: so reads round a corner of
// four chunks find all of them without a lock.
struct KeptChunk {
  // Map::generation starts at 1, so a fresh slot with 0 never passes for a current one.
  uint64_t generation = 0;
  Vector2i position;
  ChunkPtr chunk;
};
thread_local KeptChunk keptChunks[4];

}  // namespace

constinit thread_local Map::LastRead Map::lastRead;

Map::Map() : _window(new Window{Grid<ChunkPtr>(kNowhere, kNowhere), Bounds2i(kNowhere, kNowhere)}) {
  Map* none = nullptr;
  // Test and claim are one step. When this throws, the destructor does not run, so the first map
  // stays registered.
  if (!instance.compare_exchange_strong(none, this)) throw InvalidOperationError("There is already a map");
}

Map::~Map() {
  Clear();
  std::vector<DirtyChunklet> none;
  Chunklet::TakeDirty(none);  // nothing waits for a mesh any more
  instance = nullptr;
}

Map* Map::Instance() {
  return instance;
}

// ---- The window ----

const ChunkPtr& Map::Window::Find(Vector2i chunk) const {
  return chunks.IsCorrectIndex(chunk) ? chunks.Get(chunk) : kNoChunk;
}

std::shared_ptr<const Map::Window> Map::GetWindow() const {
  std::lock_guard lock(_windowMutex);
  return _window;
}

// The action runs under _changeMutex, so it must not change the window itself; reading the current
// one is fine. If it throws, nothing has been published.
template <typename Action>
std::vector<ChunkPtr> Map::ChangeWindow(Action action) {
  std::lock_guard changing(_changeMutex);
  auto window = std::make_shared<Window>(*GetWindow());
  std::vector<ChunkPtr> left;
  action(*window, left);
  for (const ChunkPtr& chunk : left) {
    for (int y = 0; y < MaxChunkletY; ++y) chunk->GetChunklet(y).Disable();
  }
  // Declared outside the block below: after the swap it holds the old window, which is then
  // released without those two locks.
  std::shared_ptr<const Window> last = std::move(window);
  {
    std::scoped_lock lock(_windowMutex, _unsettledMutex);
    _window.swap(last);
    for (const ChunkPtr& chunk : left) {
      chunk->_isPlaced = false;
      chunk->_isLeaving = true;
      _unsettled.push_back(chunk);
    }
  }
  // After the window: a thread that keeps a chunk of the old one has an old number too.
  ++generation;
  return left;
}

void Map::Init(const Bounds2i& size, const Bounds2i& limits, int32_t seed) {
  Clear();
  _seed = seed;
  ChangeWindow([&](Window& window, auto&) { window = {Grid<ChunkPtr>(size.Min, size.Max), limits}; });
}

bool Map::SetChunk(ChunkPtr chunk) {
  bool isTaken = false;
  ChangeWindow([&](Window& window, std::vector<ChunkPtr>& left) {
    Vector2i position = chunk->Position();
    if (!window.IsCorrect(position)) return;
    // A copy, not a reference, because Set overwrites the slot.
    ChunkPtr replaced = window.chunks.Get(position);
    isTaken = !replaced || replaced->IsMakeshift();
    if (!isTaken) return;
    if (replaced) left.push_back(std::move(replaced));
    window.chunks.Set(chunk, position);
    chunk->_isLeaving = false;
    chunk->_isPlaced = true;
  });
  if (isTaken) SettleLater(std::move(chunk));
  return isTaken;
}

Map::ResizeResult Map::Resize(const Bounds2i& bounds) {
  ResizeResult result;
  result.Old = ChangeWindow([&](Window& window, std::vector<ChunkPtr>& left) {
    Bounds2i old = window.chunks.Bounds();
    if (old.Size() != bounds.Size()) throw NotSupportedError("Change map size unsupported for now");
    std::vector<Vector2i> outside;
    old.Substract(bounds, outside);
    for (Vector2i position : outside) {
      if (const ChunkPtr& chunk = window.chunks.Get(position)) left.push_back(chunk);
    }
    // The limits are not applied to these positions; SetChunk refuses chunks for those beyond
    // them.
    bounds.Substract(old, result.New);
    window.chunks.Resize(bounds);
  });
  return result;
}

void Map::Clear() {
  ChangeWindow([this](Window& window, std::vector<ChunkPtr>& left) {
    left = Chunks();
    window.chunks.Clear();
  });
}

std::vector<ChunkPtr> Map::Chunks() const {
  std::vector<ChunkPtr> chunks;
  const auto window = GetWindow();  // held through the loop
  for (const ChunkPtr& chunk : window->chunks) {
    if (chunk) chunks.push_back(chunk);
  }
  return chunks;
}

// ---- Chunks come to life and to rest ----

void Map::SettleLater(ChunkPtr chunk) {
  std::lock_guard lock(_unsettledMutex);
  _unsettled.push_back(std::move(chunk));
}

std::vector<ChunkPtr> Map::Update() {
  std::vector<ChunkPtr> chunks;
  {
    std::lock_guard lock(_unsettledMutex);
    // Events are raised without the lock, and what their handlers queue waits for the next Update.
    chunks.swap(_unsettled);
  }
  for (const ChunkPtr& chunk : chunks) {
    if (chunk->IsPlaced()) {
      if (!chunk->_isAlive) {
        chunk->Arrive();
        for (const auto& tileEntity : chunk->TileEntities()) TileEntityArrived.Raise(tileEntity);
      }
      // A chunk that came in and left between two Updates is queued twice. Its first entry clears
      // _isLeaving and raises ChunkLeft, its second does nothing, though the answer lists both.
      chunk->EnableEntities();
    } else if (chunk->_isLeaving.exchange(false)) {
      if (chunk->_isAlive) {
        for (const auto& tileEntity : chunk->TileEntities()) TileEntityLeft.Raise(tileEntity);
      }
      // An entity may have come over to it before it came to life.
      if (chunk->_isAlive || !chunk->Entities()->empty()) chunk->Leave();
      ChunkLeft.Raise(chunk);
    }
  }
  return chunks;
}

// ---- Chunks ----

bool Map::IsCorrectChunkPosition(Vector2i chunk) const {
  return GetWindow()->IsCorrect(chunk);
}

bool Map::IsChunkPresent(Vector2i chunk) const {
  auto window = GetWindow();
  const ChunkPtr& found = window->Find(chunk);
  return found && !found->IsMakeshift();
}

const ChunkPtr& Map::StubChunk() {
  // Never deleted, so it outlives static and thread-local destructors that may still read.
  static const ChunkPtr& stub = *new ChunkPtr(new Chunk());
  return stub;
}

ChunkPtr Map::GetChunk(Vector2i chunk) const {
  auto window = GetWindow();
  const ChunkPtr& found = window->Find(chunk);
  return found ? found : StubChunk();
}

ChunkPtr Map::GetChunkInstance(Vector2i position) {
  ChunkPtr chunk = GetChunk(position);
  if (!chunk->IsStub() || !IsCorrectChunkPosition(position)) return chunk;
  auto makeshift = std::make_shared<Chunk>(position, ChunkContent::Create());
  makeshift->_isMakeshift = true;
  SetChunk(std::move(makeshift));
  // If the window has moved away meanwhile, this is the stub chunk again.
  return GetChunk(position);  // another thread may have brought the real one
}

std::shared_ptr<Chunklet> Map::GetChunkletData(Vector3i chunklet) const {
  // As unsigned, -1 becomes a huge number, so one comparison checks both ends.
  bool isInHeight = static_cast<unsigned>(chunklet.y) < MaxChunkletY;
  ChunkPtr chunk = isInHeight ? GetChunk({chunklet.x, chunklet.z}) : StubChunk();
  Chunklet& found = chunk->GetChunklet(isInHeight ? chunklet.y : 0);
  return {std::move(chunk), &found};
}

// ---- Cells ----

const ChunkContent* Map::FindContent(int32_t chunkX, int32_t chunkZ) const {
  // Chunk (5, -2) uses slot 2 and (5, -1) slot 3. A place without a chunk is kept too, until the
  // generation changes.
  KeptChunk& kept = keptChunks[(chunkX & 1) << 1 | (chunkZ & 1)];
  // If the window changes from 7 to 8 after this load, the new chunk is kept under 7 and merely
  // fetched again. Loaded afterwards, 8 could vouch for an old chunk.
  uint64_t now = generation.load(std::memory_order_acquire);  // before the window, which may be newer than it says
  if (kept.generation != now || kept.position != Vector2i(chunkX, chunkZ)) {
    // lastRead has a bare pointer, which only the chunk in these slots keeps valid.
    lastRead = {};  // may be the one that goes
    kept = {now, {chunkX, chunkZ}, GetWindow()->Find({chunkX, chunkZ})};
  }
  return kept.chunk ? kept.chunk->Content() : nullptr;
}

BlockData Map::ReadElsewhere(int x, int y, int z) const {
  const ChunkContent* content = FindContent(x >> 4, z >> 4);
  if (!content || static_cast<unsigned>(y) >= MaxBlockY) return BlockData::Stub();
  // Takes the slot's number, not a fresh one, which might be newer than the chunk. For x = -1 the
  // chunk is -1, its first block -16 and the local x 15.
  lastRead = {keptChunks[(x >> 4 & 1) << 1 | (z >> 4 & 1)].generation, x & ~15, z & ~15, content};
  return content->GetBlock(x & 15, y, z & 15);
}

Neighbours Map::GetNeighbours(Vector3i position) const {
  Neighbours around;
  for (size_t i = 0; i < around.cells.size(); ++i) around.cells[i] = GetBlockData(position + Vector3i::Directions[i]);
  return around;
}
