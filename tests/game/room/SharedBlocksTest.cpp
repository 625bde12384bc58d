#include "game/room/SharedBlocks.h"

#include <gtest/gtest.h>

#include "net/Multiplayer.h"
#include "render/building/ChunkletBuilder.h"
#include "support/Playground.h"

namespace {

class SharedBlocksTest : public testing::Test, protected Playground {
 protected:
  Multiplayer session;  // not logged in: sending anything back would throw
  SharedBlocks blocks{map, session};
};

TEST_F(SharedBlocksTest, AppliesWhatTheMapCanHoldAndDropsTheRest) {
  const struct {
    BlockInfo change;
    Vector3i cell;
    const char* holds;
  } cases[] = {{{2, 64, 3, 1, 0, 216, 5}, {18, 64, 3}, "216:5"},  // ids above 118 are real
               {{2, 64, 3, 1, 0, 216, 1}, {18, 64, 3}, "216:1"},
               {{2, 63, 3, 0, 1, 0, 0}, {2, 63, 19}, "0:0"},
               {{2, 0, 3, 0, 0, 0, 0}, {2, 0, 3}, "7:0"},  // bedrock
               {{2, 63, 3, 0, 0, 255, 0}, {2, 63, 3}, "1:0"}};
  for (const auto& one : cases) {
    session.ModifiedBlock.Raise(one.change);
    EXPECT_EQ(At(one.cell), one.holds);
  }
  session.ModifiedBlock.Raise({2, 64, 3, 31, 31, 1, 0});
  EXPECT_EQ(map.Chunks().size(), 9u);
  world.Recount();
}

TEST_F(SharedBlocksTest, HundredsOfChangesAreLitAndMeshedOnce) {
  std::vector<DirtyChunklet> dirty;
  for (const ChunkPtr& chunk : map.Chunks()) chunk->GetChunklet(4).Enable();
  Chunklet::TakeDirty(dirty);
  std::vector<BlockInfo> changes;
  for (int16_t x = 0; x < 32; x++) {
    for (int16_t z = 1; z < 15; z++) changes.push_back({int16_t(x & 15), 70, z, int16_t(x >> 4), 0, 1, 0});
  }
  changes.push_back({8, 70, 8, 0, 0, 0, 0});  // the later one holds
  session.ModifiedBlocks.Raise(changes);

  EXPECT_EQ(At({8, 70, 8}), "0:0");
  EXPECT_LT(map.GetBlockData({20, 66, 8}).SkyLight(), 15);
  world.Recount();
  Chunklet::TakeDirty(dirty);
  const auto roof = map.GetChunkletData({1, 4, 0});
  EXPECT_EQ(std::ranges::count_if(dirty, [&](const DirtyChunklet& one) { return one.chunklet == roof; }), 1);

  session.ModifiedBlocks.Raise({changes.begin(), changes.begin() + 20});  // as after a broken link
  Chunklet::TakeDirty(dirty);
  EXPECT_TRUE(dirty.empty());
}

// A peer may send any byte as metadata. The sanitizers watch the tables that it is looked up in.
TEST_F(SharedBlocksTest, AnyBlockWithAnyMetadataCanBeShownAndTouched) {
  std::vector<AABB> boxes;
  for (int type = 1; type < 256; type++) {
    if (type == BlockSet::BEDROCK_ID) continue;
    std::vector<BlockInfo> changes;
    for (int data = 0; data < 256; data++) {
      changes.push_back({int16_t(data & 15), 64, int16_t(data >> 4), 0, 0, uint8_t(type), uint8_t(data)});
    }
    session.ModifiedBlocks.Raise(changes);
    ASSERT_TRUE(ChunkletBuilder::Build(*map.GetChunkletData({0, 4, 0})).mesh) << type;
    ASSERT_NO_THROW(map.GetCollidingBoundingBoxes(AABB(-16, 63, 0, 0, 66, 16), boxes)) << type;
  }
}

}  // namespace
