/*
 * These tests look at the map as a window of loaded chunks: what is read inside and outside it,
 * how it moves, which chunks it takes in, and how long chunks and their cells live. Reading where
 * nothing is loaded gives a stub instead of an error, so many checks ask whether a cell or chunk
 * is one.
 */
#include "world/Map.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/Errors.h"
#include "support/World.h"

namespace {

// The top layer of the ground in chunk (0, 0). The test world has stone there.
constexpr Vector3i kGrass{0, 63, 0};

TEST(Map, IsEmptyBeforeItsFirstWindow) {
  Map map;
  // Only one map may exist at a time, and `map` is still alive.
  EXPECT_THROW(Map(), InvalidOperationError);
  EXPECT_TRUE(map.GetBlockData(0, 64, 0).IsStub());
  EXPECT_TRUE(map.GetChunk({0, 0})->IsStub());
  EXPECT_FALSE(map.IsCorrectChunkPosition({0, 0}));
  EXPECT_FALSE(map.RemoveBlock({0, 64, 0}));
}

TEST(Map, ReadsStubCellsWhereNothingIsLoaded) {
  World world({.radius = 1});
  // Radius 1 covers -16 to 31 in x and z, so 32 and -17 are the first cells outside; 128 and -1
  // lie just above and below the height.
  for (Vector3i position : {Vector3i(32, 64, 0), Vector3i(0, 64, -17), Vector3i(0, 128, 0), Vector3i(0, -1, 0)})
    EXPECT_TRUE(world.map.GetBlockData(position).IsStub()) << position.ToString();
  EXPECT_EQ(world.map.GetBlockData(-16, 63, 31).Id(), BlockSet::STONE_ID);
  EXPECT_TRUE(world.map.CanBlockSeeTheSky({100, 0, 100}));
  EXPECT_TRUE(world.map.GetChunkletData({0, 8, 0})->IsSolid());
  EXPECT_TRUE(world.map.GetChunkletData({5, 3, 0})->IsSolid());
}

// The last chunks that a thread read are kept; whatever changes the window must end that.
TEST(Map, NeverReadsAChunkThatHasLeft) {
  World world({.radius = 0});
  Map& map = world.map;
  ChunkPtr chunk = map.GetChunk({0, 0});
  // Reads the same cell on the same thread every time, so a chunk kept from the last read would
  // show up.
  auto isThere = [&] { return map.GetBlockData(kGrass).Id() == BlockSet::STONE_ID; };

  EXPECT_TRUE(isThere());
  map.Resize(Bounds2i({5, 5}, 0));
  EXPECT_FALSE(isThere());
  map.Resize(Bounds2i({0, 0}, 0));
  // Moving the window back does not bring the chunk back; it has to be set again.
  EXPECT_FALSE(isThere());
  EXPECT_TRUE(map.SetChunk(chunk));
  EXPECT_TRUE(isThere());
  map.Clear();
  EXPECT_FALSE(isThere());
  map.SetChunk(chunk);
  EXPECT_TRUE(isThere());
  map.Init(Bounds2i({0, 0}, 0), Bounds2i::Infinite, 0);
  EXPECT_FALSE(isThere());
}

TEST(Map, MovesItsWindow) {
  World world({.radius = 2});
  auto moved = world.map.Resize(Bounds2i({1, 0}, 2));
  // One step in x drops the column of five chunks at x = -2 and asks for the five at x = 3.
  EXPECT_EQ(moved.Old.size(), 5u);
  EXPECT_EQ(moved.New, (std::vector<Vector2i>{{3, -2}, {3, -1}, {3, 0}, {3, 1}, {3, 2}}));
  EXPECT_TRUE(world.map.IsChunkPresent({2, 2}));
  EXPECT_FALSE(moved.Old[0]->IsPlaced());
  EXPECT_THROW(world.map.Resize(Bounds2i({1, 0}, 3)), NotSupportedError);
  // The refused change of size has left the window as it was.
  EXPECT_TRUE(world.map.IsChunkPresent({2, 2}));
}

TEST(Map, RefusesChunksThatHaveNoPlace) {
  World world({.radius = 1});
  // The window reaches to 2 but the limits only to 1, so the first two refusals have different
  // reasons.
  world.map.Init(Bounds2i({0, 0}, 2), Bounds2i({-1, -1}, {1, 1}), 0);
  EXPECT_FALSE(world.map.SetChunk(World::MakeChunk({2, 0}, {})));  // beyond the limits
  EXPECT_FALSE(world.map.SetChunk(World::MakeChunk({3, 0}, {})));  // outside the window
  EXPECT_TRUE(world.map.SetChunk(World::MakeChunk({1, 0}, {})));
  EXPECT_FALSE(world.map.SetChunk(World::MakeChunk({1, 0}, {})));  // loaded twice: the first may have been changed
}

// A block placed before its chunk was loaded must not hide what is stored there.
TEST(Map, ReplacesMakeshiftChunks) {
  World world({.radius = 1});
  world.map.Init(Bounds2i({0, 0}, 1), Bounds2i::Infinite, 0);
  EXPECT_FALSE(world.map.RemoveBlock(kGrass));
  // A removal creates nothing; only the placed block below makes a makeshift chunk.
  EXPECT_TRUE(world.map.GetChunk({0, 0})->IsStub());
  EXPECT_TRUE(world.map.SetBlockAndRecompute(Cell(BlockSet::STONE_ID), kGrass, Announce::Yes));
  EXPECT_TRUE(world.map.GetChunk({0, 0})->IsMakeshift());
  EXPECT_FALSE(world.map.IsChunkPresent({0, 0}));
  // Accepted because a makeshift chunk does not count as present, whereas a second ordinary chunk
  // would be refused.
  EXPECT_TRUE(world.map.SetChunk(World::MakeChunk({0, 0}, {})));
  EXPECT_TRUE(world.map.IsChunkPresent({0, 0}));
}

TEST(Map, KeepsCellsForWhoStillReads) {
  World world({.radius = 0});
  ChunkPtr chunk = world.map.GetChunk({0, 0});
  world.map.Clear();
  world.map.Update();
  // If the cells were handed on when the chunk left, one of these would have overwritten them.
  for (int i = 0; i < 40; ++i) ChunkContent::Create();  // nobody gets the cells of this chunk
  EXPECT_EQ(chunk->GetBlock(kGrass).Id(), BlockSet::STONE_ID);
}

// What the main thread keeps of its reads goes before static objects do.
TEST(Map, MayLiveAsLongAsTheProgram) {
  auto play = [] {
    static World world({.radius = 0});
    // The read comes first, so there is something kept when the program ends. A loaded cell gives
    // false, and thus exit code 0.
    std::exit(world.map.GetBlockData(kGrass).IsStub());
  };
  // Runs in a process of its own, so that the exit does not end the other tests.
  EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

}  // namespace
