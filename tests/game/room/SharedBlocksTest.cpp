/*
 * Checks that changes told by the server bring a player's land to the state it has for the others.
 * SharedBlocks listens to a session and writes single changes or whole lists into the map. The
 * first tests feed it chosen or extreme changes. The last one lets a player act at random in one
 * Land, records the changes, and replays them into fresh copies of that land.
 */
#include "game/room/SharedBlocks.h"

#include <gtest/gtest.h>

#include <random>

#include "net/Multiplayer.h"
#include "render/building/ChunkletBuilder.h"
#include "support/Playground.h"
#include "world/blocks/SignTileEntity.h"

namespace {

class SharedBlocksTest : public testing::Test, protected Playground {
 protected:
  Multiplayer session;  // not logged in: sending anything back would throw
  SharedBlocks blocks{map, session};
};

TEST_F(SharedBlocksTest, AppliesWhatTheMapCanHoldAndDropsTheRest) {
  // A change holds x, y and z within a chunk, then the chunk's x and z, the id and the metadata.
  // So x 2 in chunk 1 is cell 18, and z 3 in chunk 1 is cell 19. Id 255 is dropped and leaves the
  // stone.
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
  // There is no chunk 31, 31 on this map, and the change must not create one: the count stays at
  // 9.
  session.ModifiedBlock.Raise({2, 64, 3, 31, 31, 1, 0});
  EXPECT_EQ(map.Chunks().size(), 9u);
  world.Recount();
}

TEST_F(SharedBlocksTest, HundredsOfChangesAreLitAndMeshedOnce) {
  std::vector<DirtyChunklet> dirty;
  for (const ChunkPtr& chunk : map.Chunks()) chunk->GetChunklet(4).Enable();
  // Empties the list, so that the later count sees only what the changes cause.
  Chunklet::TakeDirty(dirty);
  std::vector<BlockInfo> changes;
  for (int16_t x = 0; x < 32; x++) {
    // The roof spans two chunks: x 20 is sent as x 4 of chunk 1. Height 70 lies in chunklet 4,
    // since 70 / 16 is 4.
    for (int16_t z = 1; z < 15; z++) changes.push_back({int16_t(x & 15), 70, z, int16_t(x >> 4), 0, 1, 0});
  }
  changes.push_back({8, 70, 8, 0, 0, 0, 0});  // the later one holds
  session.ModifiedBlocks.Raise(changes);

  EXPECT_EQ(At({8, 70, 8}), "0:0");
  EXPECT_LT(map.GetBlockData({20, 66, 8}).SkyLight(), 15);
  world.Recount();
  Chunklet::TakeDirty(dirty);
  const auto roof = map.GetChunkletData({1, 4, 0});
  // 224 of the changes fall into this chunklet, but it may be queued for a new mesh only once.
  EXPECT_EQ(std::ranges::count_if(dirty, [&](const DirtyChunklet& one) { return one.chunklet == roof; }), 1);

  // These twenty blocks already stand, and the cell that was cleared, at 8, 70, 8, is not among
  // them, so nothing may become dirty.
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
      // The 256 metadata values fill one layer of 16 by 16 cells: 37 goes to x 5, z 2. One mesh
      // thus shows a type with all of them.
      changes.push_back({int16_t(data & 15), 64, int16_t(data >> 4), 0, 0, uint8_t(type), uint8_t(data)});
    }
    session.ModifiedBlocks.Raise(changes);
    ASSERT_TRUE(ChunkletBuilder::Build(*map.GetChunkletData({0, 4, 0})).mesh) << type;
    ASSERT_NO_THROW(map.GetCollidingBoundingBoxes(AABB(-16, 63, 0, 0, 66, 16), boxes)) << type;
  }
}

// ---- What one player does, and the land of the others ----

// A room's land as it was uploaded, with blocks of all kinds. The same number makes the same one.
class Land : public Playground {
 public:
  explicit Land(int number) : _random(uint32_t(number)) {
    const std::span kinds = BlockSet::All();
    ForEachCell([&](Vector3i cell) {
      if (Draw(3) != 0) return;
      const Block& block = *kinds[size_t(Draw(int(kinds.size())))];
      if (!block.CanBlockBreak()) return;
      // Not announced, because this is the state that all players start from, not a change to
      // send.
      map.SetBlockAndRecompute(Cell(block.Id(), Draw(16)), cell, Announce::No);
      if (!block.HasTileEntity()) return;
      const SharedTileEntity kept = block.CreateTileEntity();
      if (auto* sign = dynamic_cast<SignTileEntity*>(kept.get())) sign->Restore("Here");
      map.GetChunk(Chunk::ToChunkPosition(cell))->AddTileEntity(kept, cell);
    });
  }

  // Taps or digs some block. What is in the hand is from the creative inventory.
  void Act() {
    // Stays within the cube that ForEachCell walks, with a cell to spare on the sides and below
    // and two above, so that effects on direct neighbours are compared too.
    const Vector3i cell(Draw(8) + 12, Draw(7) + 63, Draw(8) + 12);
    const Block* block = map.GetBlock(cell);
    if (!block || !block->CanBlockBreak()) return;
    if (Draw(3) == 0) return Dig(cell);
    player.facing = CardinalDirections(Draw(4));
    const ItemStack& held = player.Hold(_offered[size_t(Draw(int(_offered.size())))]);
    // A block that reacts to the held item is tapped first. If it does not, or the tap has no
    // effect, the item is used on a random side.
    if (!block->CanBeActivatedWith(&held) || !Tap(cell)) Use(cell, CardinalDirections(Draw(6)));
  }

  // What stands and is kept in each cell.
  std::map<std::string, std::string> Cells() const {
    std::map<std::string, std::string> cells;
    ForEachCell([&](Vector3i cell) { cells[cell.ToString()] = At(cell); });
    for (const ChunkPtr& chunk : map.Chunks()) {
      // Appends to the block's text, so a lost or surplus tile entity shows as a difference even
      // where the block is the same.
      for (const SharedTileEntity& kept : chunk->TileEntities()) cells[kept->WorldPosition().ToString()] += kept->Id();
    }
    return cells;
  }

 private:
  // Gives 0 to count - 1; count must not be 0. The remainder is used since the standard fixes the
  // numbers of mt19937 but not those of its distributions, so a land is the same with every
  // library.
  int Draw(int count) { return int(_random() % uint32_t(count)); }
  // Where four chunks meet.
  void ForEachCell(auto action) const {
    // Counts x fastest, then z, then y: i = 257 is x 18, y 64, z 16. Each axis covers ten cells,
    // and the chunk border at 16 cuts through x and z.
    for (int i = 0; i < 10 * 10 * 10; i++) action(Vector3i(11 + i % 10, 62 + i / 100, 11 + i / 10 % 10));
  }

  std::mt19937 _random;
  const std::vector<uint8_t> _offered = [] {
    std::vector<uint8_t> ids;
    for (const Item* item : ItemSet::All()) {
      if (!item->DontAddToPalette()) ids.push_back(item->Id());
    }
    return ids;
  }();
};

class SharedLandTest : public testing::Test {
 protected:
  // Both are global, so the destructor puts them back for the tests that follow.
  SharedLandTest() { Globals::GameType = GameType::Creative, Globals::IsMultiplayerMode = true; }
  ~SharedLandTest() override { Globals::GameType = GameType::Survival, Globals::IsMultiplayerMode = false; }
};

TEST_F(SharedLandTest, IsTheSameForAllPlayersWhateverOneDoes) {
  for (int number = 0; number < 10; number++) {
    std::vector<BlockInfo> changes, last;  // one by one, and as the server tells them to a late joiner
    std::map<std::string, std::string> expected;
    {
      Land land(number);
      const Subscription told = land.map.SetBlockEvent.Subscribe([&](const BlockChange& change) {
        changes.push_back(BlockInfo::At(change.position, change.id, change.data));
        // Keeps one entry per cell. The older one is taken out and the new one goes to the end, so
        // the list stays in the order of the latest changes.
        const auto old = std::ranges::find(last, change.position, &BlockInfo::Position);
        if (old != last.end()) {
          const auto replaced = BlockInfo::At(change.position, change.previousId, change.previousData);
          EXPECT_EQ(*old, replaced) << "after a broken link the server would drop it";
          last.erase(old);
        }
        last.push_back(changes.back());
      });
      while (changes.size() < 300) land.Act();
      expected = land.Cells();
    }
    for (const bool isLate : {false, true}) {
      Land land(number);
      Multiplayer session;
      const SharedBlocks blocks(land.map, session);
      // A late joiner gets the short list in one event; the other player gets each change by
      // itself, and the second loop then runs over the full list.
      if (isLate) session.ModifiedBlocks.Raise(last);
      for (const BlockInfo& change : isLate ? std::vector<BlockInfo>() : changes) session.ModifiedBlock.Raise(change);
      for (const auto& [cell, holds] : land.Cells()) {
        // A cell that only the copy knows finds an empty text here and fails as well.
        ASSERT_EQ(holds, expected[cell]) << "at " << cell << " of land " << number << (isLate ? ", late" : "");
      }
      land.world.Recount();
    }
  }
}

}  // namespace
