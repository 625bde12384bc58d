/*
 * These tests cover a chunk from the inside out: the packed cell, the counts and lists a chunk
 * keeps about its cells, its tile entities, and the entities that live in it. For the last part a
 * small entity class enters itself in its chunk, and a fixture installs the static hook that turns
 * records back into such entities. Clear() and SetChunk() only move the chunk; entities are turned
 * into records or brought back at the next Update(), so the order of these calls is what the tests
 * are about.
 */
#include "world/Chunk.h"

#include <gtest/gtest.h>

#include "core/Nbt.h"
#include "engine/Errors.h"
#include "support/World.h"
#include "world/Entity.h"
#include "world/blocks/TileEntity.h"

namespace {

TEST(BlockData, KeepsItsPartsApart) {
  BlockData cell(BlockSet::STONE_ID, 200, 15, 1);
  // Both light values share one byte with four bits each: 15 and 1 make 0x1F.
  EXPECT_EQ(cell.Light(), 0x1F);
  // Values too large for four bits lose their upper bits and neither stop at 15 nor spill into the
  // neighbouring parts: 20 & 15 is 4, and 16 & 15 is 0.
  cell.SetBlockLight(20);
  cell.SetSkyLight(16);
  cell.SetData(7);
  EXPECT_EQ(cell.Id(), BlockSet::STONE_ID);
  EXPECT_EQ(cell.Data(), 7);
  EXPECT_EQ(cell.BlockLight(), 4);
  EXPECT_EQ(cell.SkyLight(), 0);
  EXPECT_FALSE(cell.IsTransparent());
}

TEST(BlockData, KnowsItsBlock) {
  // One bit for each question, so that a row of the table holds all five answers and one
  // comparison checks them together.
  enum Is { Transparent = 1, Empty = 2, Obstacle = 4, Destroyable = 8, Fluid = 16 };
  for (auto [id, expected] :
       std::vector<std::pair<int, int>>{{BlockSet::AIR_ID, Transparent | Empty},
                                        {254, Transparent | Empty},  // no block has this id
                                        {BlockSet::STONE_ID, Obstacle | Destroyable},
                                        {BlockSet::BEDROCK_ID, Obstacle | Destroyable},
                                        {BlockSet::STILL_WATER_ID, Transparent | Fluid},
                                        {BlockSet::SLAB_ID, Obstacle | Destroyable},
                                        {BlockSet::TORCH_ID, Transparent | Destroyable},
                                        {BlockSet::FLOWER_ID, Transparent | Destroyable},
                                        {BlockSet::LADDER_ID, Transparent | Destroyable},
                                        {BlockSet::SnowId, Transparent | Destroyable},
                                        {BlockSet::GLASS_ID, Transparent | Obstacle | Destroyable},
                                        {BlockSet::StubBlockId, Transparent | Obstacle}}) {
    BlockData cell = Cell(id);
    int actual = (cell.IsTransparent() ? Transparent : 0) | (cell.IsEmpty() ? Empty : 0) |
                 (cell.IsObstacle() ? Obstacle : 0) | (cell.IsDestroyable() ? Destroyable : 0) |
                 (cell.IsFluid() ? Fluid : 0);
    EXPECT_EQ(actual, expected) << id;
    EXPECT_EQ(cell.IsBlockVisible(), !cell.IsEmpty()) << id;
  }
  EXPECT_EQ(BlockData::Stub(), BlockData(BlockSet::StubBlockId, 0, 1, 1));
  EXPECT_EQ(BlockData().Name(), "Air");
}

TEST(Chunk, CountsItsSectionsAndListsWhatTicks) {
  // Not used below, but a chunk cannot be constructed while no map exists.
  Map map;
  ChunkContentPtr content = ChunkContent::Create();
  content->SetBlock(Cell(BlockSet::STONE_ID), 0, 20, 0);
  content->SetBlock(Cell(BlockSet::FARMLAND_ID), 3, 40, 5);
  content->SetBlock(Cell(BlockSet::TORCH_ID), 4, 41, 5);
  // The cells are set before the chunk exists, so its counts and lists have to come from the
  // content it is given.
  auto chunk = std::make_shared<Chunk>(Vector2i(-1, 2), std::move(content));

  for (int y = 0; y < 8; ++y) {
    // A section is 16 high: y = 20 falls into section 1, and 40 and 41 into section 2. The torch
    // is not solid, so section 2 counts one solid block.
    EXPECT_EQ(chunk->GetChunklet(y).SolidBlocksCount(), y == 1 || y == 2) << y;
    // The torch is not empty either, so section 2 has 4096 - 2 empty cells, and section 1 has 4096
    // - 1.
    EXPECT_EQ(chunk->GetChunklet(y).EmptyBlocksCount(), 4096 - (y == 1 ? 1 : y == 2 ? 2 : 0)) << y;
  }
  ASSERT_EQ(chunk->InteractableItems()->size(), 1u);
  // The list stores places inside the chunk; the chunk's own position (-1, 2) does not enter into
  // them.
  EXPECT_EQ(ChunkContent::PlaceOf(chunk->InteractableItems()->front()), Vector3i(3, 40, 5));
  EXPECT_EQ(chunk->NeedParticlesBlockList()->size(), 1u);

  chunk->SetBlock(Cell(BlockSet::FARMLAND_ID, 7), 3, 40, 5);  // wetter, but still there
  // Writing a ticking block over a ticking block must not list the place twice.
  EXPECT_EQ(chunk->InteractableItems()->size(), 1u);
  chunk->SetBlock(Cell(BlockSet::DIRT_ID), 3, 40, 5);
  chunk->SetBlock(BlockData(), 4, 41, 5);
  EXPECT_TRUE(chunk->InteractableItems()->empty());
  EXPECT_TRUE(chunk->NeedParticlesBlockList()->empty());
  // Dirt took the place of the farmland and only the torch became air, so one cell is still
  // filled.
  EXPECT_EQ(chunk->GetChunklet(2).EmptyBlocksCount(), 4095);
}

TEST(SharedList, IsWalkedAsItWas) {
  SharedList<int> list;
  for (int i = 0; i < 3; ++i) list.Add(i);
  int walked = 0;
  // The loop holds on to the list as it was when Get() was called. Clearing it in the first round
  // takes effect for the next Get() and leaves the running loop with its three items.
  for (int item : list.Get()) {
    EXPECT_EQ(item, walked++);
    list.Change([](std::vector<int>& items) { items.clear(); });
  }
  EXPECT_EQ(walked, 3);
  EXPECT_TRUE(list.Get()->empty());
}

TEST(Chunk, IgnoresWritesOutsideItsHeight) {
  World world;
  ChunkPtr chunk = world.map.GetChunk({0, 0});
  // Reset first, so that the flag could only come from the writes below.
  chunk->WasChanged = false;
  for (int y : {-1, 128}) {
    chunk->SetBlock(Cell(BlockSet::STONE_ID), 0, y, 0);
    EXPECT_TRUE(chunk->GetBlock(0, y, 0).IsStub());
  }
  EXPECT_FALSE(chunk->WasChanged);
}

TEST(Chunk, SeedsItselfFromItsPlace) {
  // Computed unsigned, then cast. The z part fills bits 11 to 20 and the x part starts at bit 21,
  // so the two do not overlap here.
  auto seed = [](uint32_t x, uint32_t z) { return static_cast<int32_t>(x << 21 | z << 11); };
  // Each coordinate is moved up by 512 before it is shifted, which keeps negative ones positive: 1
  // becomes 513 and -1 becomes 511.
  EXPECT_EQ(Chunk::GenerateChunkSeed(0, {1, 2}), seed(513, 514));
  EXPECT_EQ(Chunk::GenerateChunkSeed(0, {-1, -2}), seed(511, 510));
}

TEST(Chunk, NeedsAMapAndAContent) {
  // This has to come before the map is declared: the content is valid, so the error is about the
  // absent map. The next check has a map and fails for the content alone.
  EXPECT_THROW(Chunk({0, 0}, ChunkContent::Create()), ArgumentError);
  Map map;
  EXPECT_THROW(Chunk({0, 0}, nullptr), ArgumentError);
}

class Box : public TileEntity {
 public:
  std::string_view Id() const override { return "Chest"; }
};

TEST(Chunk, HoldsOneTileEntityForEachCellThatHasThem) {
  World world;
  ChunkPtr chunk = world.map.GetChunk({-1, 0});
  Vector3i position(-3, 64, 5);
  // The cell is still air, so the tile entity is not kept.
  chunk->AddTileEntity(std::make_shared<Box>(), position);  // nothing there
  EXPECT_EQ(chunk->GetChunkBlockTileEntity(position), nullptr);

  world.map.SetBlockAndRecompute(Cell(BlockSet::CHEST_ID), position, Announce::No);
  auto first = std::make_shared<Box>(), second = std::make_shared<Box>();
  chunk->AddTileEntity(first, position);
  chunk->AddTileEntity(second, position);
  EXPECT_EQ(chunk->GetChunkBlockTileEntity(position), second);
  EXPECT_EQ(chunk->TileEntities()->size(), 1u);
  // The local place counts from the chunk's corner at x = -16: -3 + 16 = 13.
  EXPECT_EQ(second->Local(), Vector3i(13, 64, 5));
  // The one that was replaced no longer points to the chunk.
  EXPECT_EQ(first->OwnerChunk(), nullptr);
}

// ---- Entities come and go with their chunk ----

class Walker : public Entity {
 public:
  // Registers itself with the chunk. Create it with new only, because Dispose() deletes it.
  Walker(int name, Vector3 position, Chunk& chunk) : name(name), _position(position), _chunk(chunk) {
    chunk.AddEntity(*this);
  }
  const EntityType& Type() const override { return EntityType::Mob; }
  Vector3 Position() const override { return _position; }
  bool Enabled() const override { return enabled; }
  void Enable() override { enabled = true; }
  void Disable() override { enabled = false; }
  std::shared_ptr<const NbtCompound> Record() const override { return Named(name); }
  void Dispose() override {
    // The chunk keeps a pointer to the walker, so it must let go of it before the delete.
    _chunk.RemoveEntity(*this);
    delete this;
  }

  // Shared by Record() and by the tests that write records by hand, so both have the form that the
  // restore hook reads.
  static std::shared_ptr<const NbtCompound> Named(int name) {
    auto record = std::make_shared<NbtCompound>();
    record->Add<int32_t>("name", name);
    return record;
  }

  int name;
  bool enabled = true;

 private:
  Vector3 _position;
  Chunk& _chunk;
};

class ChunkEntities : public testing::Test {
 protected:
  ChunkEntities() {
    Entity::Restore = [](const NbtCompound& record, Chunk& chunk) -> Entity* {
      int name = record.Get<int32_t>("name");
      // A negative name stands for a damaged record.
      if (name < 0) throw IoError("A bad record");
      // Height 64 puts every restored walker into section 4, which MoveOnlyInView relies on.
      Vector3i place = Chunk::ToWorldPosition(chunk.Position(), {8, 64, 8});
      return new Walker(name, Vector3i::Map2ScenePosition(place), chunk);
    };
  }
  ~ChunkEntities() override {
    // The walkers go at Update(), not at Clear(), so both are needed. The hook is static and would
    // otherwise stay set for later tests.
    world.map.Clear();
    world.map.Update();
    Entity::Restore = nullptr;
  }

  std::vector<int> Names() const {
    std::vector<int> names;
    for (Entity* entity : chunk->Entities()) names.push_back(static_cast<Walker*>(entity)->name);
    return names;
  }

  World world{{.radius = 0}};
  // Held here as well, so the chunk survives while it is out of the map.
  ChunkPtr chunk = world.map.GetChunk({0, 0});
};

TEST_F(ChunkEntities, RestInRecordsWhileTheChunkIsAway) {
  int left = 0;
  Subscription listening = world.map.ChunkLeft.Subscribe([&](const ChunkPtr&) { ++left; });
  world.map.Clear();
  chunk->KeepEntities({Walker::Named(1), Walker::Named(-1), Walker::Named(2)});
  world.map.Update();
  EXPECT_EQ(left, 1);
  // Records of a chunk that is away stay as they are; the bad one is noticed only when they are
  // read.
  EXPECT_EQ(chunk->EntityRecords().size(), 3u);

  world.map.SetChunk(chunk);
  EXPECT_TRUE(Names().empty());
  world.map.Update();
  EXPECT_EQ(Names(), (std::vector{1, 2}));  // without the damaged one

  // Out and in again between two frames: nobody notices.
  Entity* same = chunk->Entities()->front();
  world.map.Clear();
  world.map.SetChunk(chunk);
  world.map.Update();
  // The same pointer shows that the walker was not written to a record and made again.
  EXPECT_EQ(chunk->Entities()->front(), same);
  EXPECT_EQ(left, 1);

  world.map.Clear();
  world.map.Update();
  EXPECT_TRUE(Names().empty());
  // Records are now written from the living walkers, so the damaged one is gone.
  EXPECT_EQ(chunk->EntityRecords().size(), 2u);
  EXPECT_EQ(left, 2);
}

TEST_F(ChunkEntities, MoveOnlyInView) {
  world.map.Clear();
  world.map.Update();
  chunk->KeepEntities({Walker::Named(1)});
  world.map.SetChunk(chunk);
  world.map.Update();
  ASSERT_EQ(Names().size(), 1u);
  Entity& walker = *chunk->Entities()->front();
  // A walker is created enabled, so it was switched off when it was restored into a chunk with no
  // section in view.
  EXPECT_FALSE(walker.Enabled());
  chunk->GetChunklet(3).Enable();
  world.map.Update();
  // The walker stands at y = 64, and 64 / 16 is section 4; a visible section 3 does not wake it.
  EXPECT_FALSE(walker.Enabled());
  chunk->GetChunklet(4).Enable();
  world.map.Update();
  EXPECT_TRUE(walker.Enabled());
  chunk->GetChunklet(4).Disable();
  world.map.Update();
  EXPECT_FALSE(walker.Enabled());
}

TEST_F(ChunkEntities, MarkTheChunkWhenTheLastMobGoes) {
  auto* first = new Walker(1, Vector3(0), *chunk);
  auto* last = new Walker(2, Vector3(0), *chunk);
  // Cleared after both have entered, so that only their leaving counts. The first leaves another
  // mob behind and does not mark the chunk.
  chunk->WasChanged = false;
  first->Dispose();
  EXPECT_FALSE(chunk->WasChanged);
  last->Dispose();
  EXPECT_TRUE(chunk->WasChanged);
}

}  // namespace
