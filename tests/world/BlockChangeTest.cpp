/*
 * These tests place and remove blocks on a small loaded map and check what follows: the return
 * value, the events, the height of the column, the sections that want a new mesh, and the light.
 * The fixture subscribes to three events of the map and lets them all write to one string, so a
 * single comparison covers both which events came and in what order.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/maths/Randomizer.h"
#include "support/World.h"

namespace {

class BlockChanges : public testing::Test {
 protected:
  BlockChanges() {
    listening.push_back(map.BlockAdded.Subscribe([this](Vector3i, BlockData) { told += "added "; }));
    listening.push_back(map.BlockActioned.Subscribe([this](Vector3i, BlockData) { told += "actioned "; }));
    listening.push_back(map.BlockRemoved.Subscribe(
        [this](Vector3i, BlockData old) { told += "removed " + std::to_string(old.Id()) + " "; }));
  }

  // The mask gives the column inside the chunk for negative positions too: -3 & 15 is 13.
  int Height(Vector3i position) {
    return map.GetChunk(Chunk::ToChunkPosition(position))->Height(position.x & 15, position.z & 15);
  }
  bool Place(int id, Vector3i position, int data = 0) {
    return map.SetBlockAndRecompute(Cell(id, data), position, Announce::Yes);
  }

  World world;
  Map& map = world.map;
  std::string told;
  // Declared last and so destroyed first, before the string and the map that the handlers use.
  std::vector<Subscription> listening;
};

TEST_F(BlockChanges, TellWhatHappened) {
  EXPECT_TRUE(Place(BlockSet::CLOSED_WOOD_DOOR_ID, {0, 64, 0}));
  // The same id with other data at the same cell counts as a change of that block and is told as
  // "actioned", not as a new block.
  EXPECT_TRUE(Place(BlockSet::CLOSED_WOOD_DOOR_ID, {0, 64, 0}, 4));
  EXPECT_TRUE(map.SetBlockAndRecompute(Cell(BlockSet::STONE_ID), {0, 64, 0}, Announce::No));
  EXPECT_TRUE(map.RemoveBlock({0, 64, 0}));
  // Stone replaced the door under Announce::No and left no word. The number is the id of the block
  // that was removed, not of the air that follows.
  EXPECT_EQ(told, "added actioned removed 1 ");
  EXPECT_TRUE(map.GetChunk({0, 0})->WasChanged);
}

TEST_F(BlockChanges, RefuseWhatCannotBe) {
  EXPECT_FALSE(Place(BlockSet::STONE_ID, {0, 0, 0}));  // bedrock
  EXPECT_FALSE(map.RemoveBlock({0, 0, 0}));
  EXPECT_FALSE(Place(BlockSet::AIR_ID, {0, 64, 0}));
  EXPECT_FALSE(Place(254, {0, 64, 0}));
  EXPECT_FALSE(Place(BlockSet::StubBlockId, {0, 64, 0}));
  // Valid heights run from 0 to 127, so -1 and 128 are the first ones outside.
  for (int y : {-1, 128, 200}) {
    EXPECT_FALSE(Place(BlockSet::STONE_ID, {0, y, 0}));
    EXPECT_FALSE(map.RemoveBlock({0, y, 0}));
  }
  EXPECT_FALSE(Place(BlockSet::STONE_ID, {500, 64, 0}));  // outside the window
  EXPECT_EQ(told, "");
  world.Recount();
}

TEST_F(BlockChanges, MoveTheHeightOfTheColumn) {
  Place(BlockSet::STONE_ID, {3, 70, 3});
  // The height is the first y above the highest block that stops the sky: 70 + 1.
  EXPECT_EQ(Height({3, 0, 3}), 71);
  Place(BlockSet::GLASS_ID, {3, 75, 3});  // the sky shines through
  EXPECT_EQ(Height({3, 0, 3}), 71);
  map.RemoveBlock({3, 70, 3});
  EXPECT_EQ(Height({3, 0, 3}), 64);
  // The top block goes last, so the height has to fall from 64 to 1 in one step, past all the
  // cells emptied before it. Only y = 0 resists.
  for (int y = 1; y < 64; ++y) map.RemoveBlock({3, y, 3});
  map.RemoveBlock({3, 63, 3});
  EXPECT_EQ(Height({3, 0, 3}), 1);
  world.Recount();
}

TEST_F(BlockChanges, AskForNewMeshesOnBothSidesOfABorder) {
  for (const ChunkPtr& chunk : map.Chunks())
    for (int y = 0; y < 8; ++y) chunk->GetChunklet(y).Enable();
  std::vector<DirtyChunklet> dirty;
  // Throws away the requests made so far, so that the second call returns just those of the
  // removal.
  Chunklet::TakeDirty(dirty);

  map.RemoveBlock({0, 63, 15});
  Chunklet::TakeDirty(dirty);
  std::vector<Vector3i> sections;
  for (const auto& section : dirty) {
    EXPECT_TRUE(section.build.IsUrgent());
    sections.push_back(section.chunklet->Position());
  }
  // The cell lies at three borders at once: x = 0 touches chunk -1, z = 15 touches chunk 1, and y
  // = 63 is the top of section 3, under section 4.
  EXPECT_THAT(sections, testing::UnorderedElementsAre(Vector3i(0, 3, 0), Vector3i(0, 3, 1), Vector3i(-1, 3, 0),
                                                      Vector3i(0, 4, 0)));
}

TEST_F(BlockChanges, StayRightInAnyOrder) {
  Randomizer random(7);
  const int ids[] = {BlockSet::STONE_ID, BlockSet::GLASS_ID,  BlockSet::TORCH_ID,
                     BlockSet::SLAB_ID,  BlockSet::LEAVES_ID, BlockSet::GLOW_STONE_ID};
  for (int i = 0; i < 3000; ++i) {
    // The range lies round the corner of four chunks and round the surface at 64.
    Vector3i position(random.Next(-8, 8), random.Next(56, 74), random.Next(-8, 8));
    if (!map.GetBlockData(position).IsAir()) {
      map.RemoveBlock(position);
    } else {
      Place(ids[random.Next(static_cast<int>(std::size(ids)))], position);
    }
    if (i % 500 == 499) world.Recount();
    if (HasFailure()) return;
  }
}

TEST_F(BlockChanges, AreLitOnceWhenTheyBelongTogether) {
  {
    // The block ends the life of `later` before the recount, since the light waits until then.
    Map::LightLater later(map);
    for (Vector3i position : Bounds3i({2, 58, 2}, {14, 63, 18})) map.RemoveBlock(position);
    Place(BlockSet::STONE_ID, {8, 70, 8});
    map.RemoveBlock({8, 70, 8});
    for (int x = 2; x <= 14; ++x) Place(BlockSet::STONE_ID, {x, 66, 10});
  }
  world.Recount();
}

}  // namespace
