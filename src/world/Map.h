// The world as the rest of the game sees it: a window of loaded chunks round the player. One map at a time, owned by
// the game's scene.
//
//   Map map;
//   map.Init(Bounds2i({0, 0}, 5), Bounds2i::Infinite, seed);
//   map.SetChunk(chunk);                                               // from storage or the generator
//   if (map.GetBlockData(position).IsFluid()) ...                      // any thread, no lock
//   map.SetBlockAndRecompute(BlockData(BlockSet::STONE_ID, 0, 0, 0), position, Announce::Yes);
//   map.Update();                                                      // main thread, once a frame
//
// Any thread may read, and hold the chunks it gets. Where nothing is loaded, cells are stub cells (id 255) and chunks
// the stub chunk; neither fails. Blocks are placed and removed on the main thread; only generators write from others.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "core/containers/Grid.h"
#include "core/maths/AABB.h"
#include "core/maths/Bounds2i.h"
#include "core/maths/Vector2i.h"
#include "core/maths/Vector3i.h"
#include "engine/Event.h"
#include "engine/Maths.h"
#include "world/BlockData.h"
#include "world/Chunk.h"
#include "world/Chunklet.h"
#include "world/LightComputer.h"

class Block;
class BlockMaterial;
class Entity;
struct EntityType;
class ItemStack;
struct Neighbours;

enum class Announce : bool { No, Yes };

// One cell that the player has changed.
struct BlockChange {
  Vector3i position;
  uint8_t id = 0, data = 0;
  uint8_t previousId = 0, previousData = 0;

  // Where there was no block before, the previous id is 0.
  static BlockChange Of(Vector3i position, BlockData cell, BlockData before);
};

class Map {
 public:
  static constexpr int MaxBlockY = 128;
  static constexpr int MaxChunkletY = 8;

  // A second map while there is one is an InvalidOperationError.
  Map();
  ~Map();
  static Map* Instance();  // none between games

  // ---- The window; the streamer moves it ----
  // Chunks outside the limits never exist.
  void Init(const Bounds2i& size, const Bounds2i& limits, int32_t seed);

  // Puts a chunk into the window. False when the window does not hold its place, or another one was quicker; whoever
  // brought it lets it go.
  bool SetChunk(ChunkPtr chunk);

  // Moves the window: the chunks that left it, and the positions that entered it. Chunks that left come to rest in the
  // next Update, which raises ChunkLeft. Another size is a NotSupportedError.
  struct ResizeResult {
    std::vector<ChunkPtr> Old;
    std::vector<Vector2i> New;
  };
  ResizeResult Resize(const Bounds2i& bounds);
  // Empties the window; the chunks leave it.
  void Clear();

  // Main thread, once a frame and before the last save: what workers have brought into or taken out of the window comes
  // to life or to rest. Never lost, whatever else is dropped. Answers which chunks these were.
  std::vector<ChunkPtr> Update();
  // Main thread. A chunk has come to rest outside the window: it is complete and may be stored.
  Event<const ChunkPtr&> ChunkLeft;
  // Main thread. A tile entity came with its chunk, or went with it. Those of placed and removed blocks are not told.
  Event<const std::shared_ptr<TileEntity>&> TileEntityArrived, TileEntityLeft;

  int32_t Seed() const { return _seed; }
  Bounds2i Limits() const { return GetWindow()->limits; }
  Vector2i MinChunk() const { return GetWindow()->chunks.Bounds().Min; }
  Vector2i MaxChunk() const { return GetWindow()->chunks.Bounds().Max; }
  // The loaded chunks of this moment. The next Update brings to rest all that had left before.
  std::vector<ChunkPtr> Chunks() const;

  // ---- Chunks ----
  bool IsCorrectChunkPosition(Vector2i chunk) const;  // inside the window and the limits
  bool IsChunkPresent(Vector2i chunk) const;          // loaded
  ChunkPtr GetChunk(Vector2i chunk) const;            // the stub chunk where none is loaded
  // The same, but makes a makeshift chunk of air where one could be. For placing blocks only.
  ChunkPtr GetChunkInstance(Vector2i chunk);
  // Counted with its chunk; the stub chunk's where none is loaded.
  std::shared_ptr<Chunklet> GetChunkletData(Vector3i chunklet) const;
  // Asks for a new mesh at once.
  void Build(Vector3i chunklet) { GetChunkletData(chunklet)->SetPriorityDirty(); }

  // ---- Cells ----
  bool IsLoaded(Vector3i position) const { return FindContent(position.x >> 4, position.z >> 4); }
  BlockData GetBlockData(int x, int y, int z) const {
    const LastRead& last = lastRead;
    int localX = x - last.x, localZ = z - last.z;
    bool isInside = static_cast<unsigned>(localX | localZ | y >> 3) < 16;  // all three at once
    if (isInside && last.generation == generation.load(std::memory_order_acquire)) [[likely]]
      return last.content->GetBlock(localX, y, localZ);
    return ReadElsewhere(x, y, z);
  }
  BlockData GetBlockData(Vector3i position) const { return GetBlockData(position.x, position.y, position.z); }
  const ::Block* GetBlock(Vector3i position) const { return GetBlockData(position).Block(); }  // none for air
  ::Neighbours GetNeighbours(Vector3i position) const;
  bool CanBlockSeeTheSky(Vector3i position) const {
    const ChunkContent* content = FindContent(position.x >> 4, position.z >> 4);
    return !content || position.y >= content->Height(position.x & 15, position.z & 15);
  }

  // ---- Placing and removing blocks, with their light, heights and meshes ----
  // False, and nothing changes, on bedrock, outside the world's height, and for a cell without a block. To announce it
  // is to raise BlockAdded, or BlockActioned when only the metadata is new.
  bool SetBlockAndRecompute(BlockData cell, Vector3i position, Announce announce);
  // The same, and the others in a room are told: of what an item places, and of blocks that become others, as a door
  // that opens or farmland under a stone. Theirs do so only when they are told.
  bool SetBlockForAll(BlockData cell, Vector3i position, Announce announce = Announce::Yes);
  // False, and nothing changes, on bedrock and outside the world's height.
  bool RemoveBlock(Vector3i position);
  // Changes made while one lives, such as those of an explosion, are lit once at its end:
  //   { Map::LightLater later(map);  for (...) block->BreakBlock(map, position); }
  class LightLater {
   public:
    explicit LightLater(Map& map) : _map(map) { ++_map._lightLater; }
    ~LightLater();
    LightLater(const LightLater&) = delete;

   private:
    Map& _map;
  };
  // Tells the six neighbours that something beside them has changed. After every change by the player.
  void NotifyBlockChange(Vector3i position);
  // The cell alone, with its counts: for generators.
  ChunkPtr SetBlock(BlockData cell, Vector3i position);

  // A change that the others in a room have to hear of. SetBlockAndRecompute and RemoveBlock do not raise it, only
  // SetBlockForAll and Block::BreakBlock, also in an explosion.
  Event<const BlockChange&> SetBlockEvent;
  void OnSetBlock(const BlockChange& change) { SetBlockEvent.Raise(change); }
  Event<Vector3i, BlockData> BlockAdded, BlockActioned;                    // with the new cell
  Event<Vector3i, BlockData> BlockRemoved;                                 // with the old cell
  Event<Vector3i, const std::vector<ItemStack>&, uint8_t> BlockHarvested;  // its drops and its id

  // A block breaks where it can be seen: its cell and the light on its fragments.
  Event<Vector3i, BlockData, float> BlockCrushed;
  // A block makes a sound: the clip's name and where.
  Event<std::string_view, Vector3i> Sounded;
  // A block gives off one particle: its kind, the point of the scene, and its turn about the vertical axis in degrees.
  Event<std::string_view, Vector3, float> ParticleWanted;

  // ---- Boxes of the scene ----
  // The boxes of blocks that touch it; the list is filled anew.
  void GetCollidingBoundingBoxes(const AABB& box, std::vector<AABB>& boxes) const;
  // Shifts a body out of the blocks that it reaches into; its middle stays in it, so it never passes a wall. Where they
  // leave too little room it becomes as small as that, and the answer is false. Unchanged when its middle is in a
  // block.
  bool MakeRoom(AABB& body) const;
  bool IsAnyLiquid(const AABB& box) const;
  bool IsMaterialInAABB(const AABB& box, const BlockMaterial& material) const;
  // The same for blocks that flow: adds their push to the entity's motion.
  bool HandleMaterialAcceleration(const AABB& box, const BlockMaterial& material, Entity& entity) const;
  // Whether the block there is about as large as its cell.
  bool CheckAverageLength(Vector3i position) const;

  // Main thread. Enabled entities whose boxes touch it; the list is filled anew. None uses Select yet.
  void GetEntitiesWithinAABB(const EntityType& type, const AABB& box, std::vector<Entity*>& found) const;
  void SelectEntitiesWithinAABB(const EntityType& exactType, const AABB& box, std::vector<Entity*>& found) const;
  void GetEntitiesWithinAABBExcludingEntity(const Entity& entity, const AABB& box, std::vector<Entity*>& found) const;
  // Of the type, but not the entity itself; none when there is none.
  Entity* FindNearestEntityWithinAABB(const EntityType& type, const AABB& box, const Entity& entity) const;

 private:
  friend class Chunk;

  // The chunks of one moment. Never changes; another one takes its place.
  struct Window {
    Grid<ChunkPtr> chunks;
    Bounds2i limits;
    bool IsCorrect(Vector2i chunk) const { return chunks.IsCorrectIndex(chunk) && limits.Contains(chunk); }
    const ChunkPtr& Find(Vector2i chunk) const;  // none where none is loaded
  };
  std::shared_ptr<const Window> GetWindow() const;
  // The action lists the chunks that it takes out, which are also the answer. In the moment in which they are no longer
  // found in the window they are among the unsettled ones.
  template <typename Action>
  std::vector<ChunkPtr> ChangeWindow(Action action);

  // The chunk that a thread read last, by its first block. It holds as long as no window of the process changes, and is
  // counted: see FindContent.
  struct LastRead {
    uint64_t generation = 0;
    int32_t x = 0, z = 0;
    const ChunkContent* content = nullptr;
  };
  static constinit thread_local LastRead lastRead;
  inline static std::atomic<uint64_t> generation = 1;
  BlockData ReadElsewhere(int x, int y, int z) const;
  // None where nothing is loaded. Holds until the thread's next read.
  const ChunkContent* FindContent(int32_t chunkX, int32_t chunkZ) const;

  static const ChunkPtr& StubChunk();
  void SettleLater(ChunkPtr chunk);
  template <typename Condition>
  void FindEntities(const AABB& box, std::vector<Entity*>& found, Condition belongs) const;
  void Rebuild(Vector3i position);
  void LightChanges();

  int32_t _seed = 0;
  std::mutex _changeMutex;          // one change of the window at a time
  mutable std::mutex _windowMutex;  // for the pointer alone
  std::shared_ptr<const Window> _window;
  std::mutex _unsettledMutex;
  std::vector<ChunkPtr> _unsettled;  // came into the window, left it, or came into view
  int _lightLater = 0;
  std::vector<LightComputer::Change> _changes;  // not lit yet
};
