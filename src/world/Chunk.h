// A column of the world, 16 x 128 x 16 cells: what is generated, loaded, lit, stored and streamed as one.
//
//   auto chunk = std::make_shared<Chunk>(position, std::move(content));   // on any thread
//   chunk->KeepEntities(std::move(records));                              // what stood in it
//   if (!map.SetChunk(chunk)) ...                                         // the window has moved on
//
// Chunks are counted. Whoever works with one holds it, and may go on reading and writing although it has left the
// window; its cells return to their pool after the last one lets go.
//
// Any thread may read and change cells. Entities and tile entities are live only while the chunk is in the window and
// then belong to the main thread. Before that, and after the chunk has left, it keeps the records of its entities and
// its resting tile entities, and any one thread may store it.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "core/maths/AABB.h"
#include "core/maths/Randomizer.h"
#include "core/maths/Vector2i.h"
#include "core/maths/Vector3i.h"
#include "world/BlockData.h"
#include "world/ChunkContent.h"
#include "world/Chunklet.h"
#include "world/SharedList.h"

class Block;
class Entity;
struct EntityType;
class NbtCompound;
class TileEntity;

class Chunk : public std::enable_shared_from_this<Chunk> {
 public:
  static constexpr int SIZE_X = 16, SIZE_Y = 128, SIZE_Z = 16, BLOCKS_COUNT = ChunkContent::BLOCKS_COUNT;

  // Counts what the content holds. Needs a Map; without one, or without content, an ArgumentError.
  Chunk(Vector2i position, ChunkContentPtr content);
  Chunk(Vector2i position, ChunkContentPtr content, int32_t seed);
  ~Chunk();

  // ---- What it is ----
  Vector2i Position() const { return _position; }
  int32_t Seed() const { return _seed; }
  ::Randomizer& Randomizer() { return _randomizer; }  // main thread
  static int32_t GenerateChunkSeed(int32_t mapSeed, Vector2i position);

  // Stands for every place where nothing is loaded: reads as stub cells, ignores writes.
  bool IsStub() const { return _content == nullptr; }
  // Made of air because a block was placed where nothing was loaded: never stored, replaced by the real one.
  bool IsMakeshift() const { return _isMakeshift; }
  // In the window of the map.
  bool IsPlaced() const { return _isPlaced.load(std::memory_order_relaxed); }

  // ---- Cells, by position in the chunk. Heights outside 0 to 127 read as stub cells and ignore writes ----
  BlockData GetBlock(int x, int y, int z) const {
    return static_cast<unsigned>(y) < SIZE_Y && _content ? _content->GetBlock(x, y, z) : BlockData::Stub();
  }
  BlockData GetBlock(Vector3i local) const { return GetBlock(local.x, local.y, local.z); }

  // Puts a block into a cell, keeps the counts, the lists below and WasChanged right, and returns what was there.
  // Light, heights and meshes are left to the caller; Map does it all.
  BlockData SetBlock(BlockData cell, Vector3i local);
  BlockData SetBlock(BlockData cell, int x, int y, int z) { return SetBlock(cell, Vector3i(x, y, z)); }

  int Height(int x, int z) const { return _content ? _content->Height(x, z) : 0; }
  void SetHeight(int x, int z, int height) {
    if (_content) _content->SetHeight(x, z, height);
  }
  bool CanBlockSeeTheSky(Vector3i local) const { return local.y >= Height(local.x, local.z); }
  uint8_t Biome(int x, int z) const { return _content ? _content->Biome(x, z) : 1; }

  Chunklet& GetChunklet(int y) { return *_chunklets[static_cast<size_t>(y)]; }
  const ChunkContent* Content() const { return _content.get(); }  // none for the stub
  ChunkContent* Content() { return _content.get(); }

  // ---- Storing ----
  // Keeps in mind what blocks there are now, until Forget, and returns the number of this moment. Remembered copies
  // them on any thread, whatever is built meanwhile; of their light it takes the newest.
  size_t Remember();
  ChunkContentPtr Remembered(size_t moment);
  void Forget();  // once for each moment

  // ---- Flags that storage and light keep ----
  std::atomic<bool> WasChanged = false;  // differs from what is stored
  std::atomic<bool> LightCalculated = false;

  // ---- Entities ----
  // Main thread. An entity is in the list of the chunk it stands in.
  void AddEntity(Entity& entity);
  void RemoveEntity(Entity& entity);
  SharedList<Entity*>::Items Entities() const { return _entities.Get(); }

  using Records = std::vector<std::shared_ptr<const NbtCompound>>;
  // Records of entities that are to appear once the chunk is in the window. Those that all chunks together have no room
  // for are lost: a small file could hold more than fit into the memory.
  void KeepEntities(Records records);
  // What is to be stored of its entities. Main thread while the chunk is in the window.
  Records EntityRecords() const;

  // ---- Tile entities ----
  // Adds one for the cell at a position of the map, in place of the one that was there. Ignored unless the block there
  // has tile entities, and when all chunks together have thousands.
  void AddTileEntity(std::shared_ptr<TileEntity> tileEntity, Vector3i position);
  void RemoveTileEntity(TileEntity& tileEntity);
  std::shared_ptr<TileEntity> GetChunkBlockTileEntity(Vector3i position) const;  // none where there is none
  template <typename Kind>
  std::shared_ptr<Kind> GetChunkBlockTileEntity(Vector3i position) const {
    return std::dynamic_pointer_cast<Kind>(GetChunkBlockTileEntity(position));
  }
  SharedList<std::shared_ptr<TileEntity>>::Items TileEntities() const { return _tileEntities.Get(); }

  // ---- Blocks that do something by themselves; SetBlock keeps these lists ----
  // By ChunkContent::IndexOf, in two bytes: whole chunks may consist of torches.
  SharedList<uint16_t>::Items InteractableItems() const { return _interactableItems.Get(); }
  SharedList<uint16_t>::Items NeedParticlesBlockList() const { return _needParticlesBlocks.Get(); }
  // Main thread: a random tick for each, and the particles of those near a position of the map.
  void UpdateTick();
  void GenerateParticles(Vector3i playerPosition);

  // ---- Positions ----
  static constexpr Vector2i ToChunkPosition(Vector3i block) { return {block.x >> 4, block.z >> 4}; }
  static constexpr Vector2i ToChunkPosition(Vector2i column) { return {column.X >> 4, column.Z >> 4}; }
  static constexpr Vector3i ToLocalPosition(Vector3i block) { return {block.x & 15, block.y, block.z & 15}; }
  static constexpr Vector3i ToWorldPosition(Vector2i chunk, Vector3i local) {
    return {chunk.X * 16 + local.x, local.y, chunk.Z * 16 + local.z};
  }
  static constexpr bool IsCorrectLocalPosition(Vector3i p) {
    return static_cast<unsigned>(p.x) < SIZE_X && static_cast<unsigned>(p.y) < SIZE_Y &&
           static_cast<unsigned>(p.z) < SIZE_Z;
  }

 private:
  friend class Map;
  friend class Chunklet;
  Chunk();  // the stub

  void CountCells();
  BlockData Exchange(BlockData cell, int index);
  void ListBlock(Vector3i local, BlockData old, BlockData cell);

  // Any thread: a section has come into view or left it. Its entities follow in the map's next Update.
  void OnViewChanged(int section);
  // Main thread, by the map: what stands in it comes to life, rests again, or follows its sections in and out of view.
  void Arrive();
  void Leave();
  void EnableEntities();
  bool IsInView(const Entity& entity) const;

  Vector2i _position;
  int32_t _seed = 0;
  ::Randomizer _randomizer{0};
  ChunkContentPtr _content;
  std::array<std::unique_ptr<Chunklet>, 8> _chunklets;
  bool _isMakeshift = false;
  bool _isAlive = false;  // main thread: Arrive was called last, not Leave
  std::atomic<bool> _isPlaced = false;
  std::atomic<bool> _isLeaving = false;        // out of the window, but Map::ChunkLeft has not told it
  std::atomic<uint8_t> _sectionsInMotion = 0;  // bit y: chunklet y came into view or left it, its entities don't know

  std::mutex _rememberedMutex;
  std::atomic<int> _momentsRemembered = 0;
  std::vector<std::pair<int, BlockData>> _rebuilt;  // cells that have changed since the first, by index, as they were

  SharedList<Entity*> _entities;
  SharedList<std::shared_ptr<TileEntity>> _tileEntities;
  SharedList<uint16_t> _interactableItems, _needParticlesBlocks;
  mutable std::mutex _recordsMutex;
  Records _entityRecords;    // of entities that are not there
  int64_t _entityBytes = 0;  // what it has taken for all that it was to keep
};

using ChunkPtr = std::shared_ptr<Chunk>;
