/*
 * These tests change blocks and compare the light that the map then holds with values worked out
 * by hand and with a recount. They cover lamps and sky light, slabs, chunk borders, changes lit
 * together in one batch, and the light of whole chunks that have just been loaded. The last tests
 * turn light levels into brightness; the offsets they set are static in LightComputer and are put
 * back to 0 for whatever runs next.
 */
#include "world/LightComputer.h"

#include <gtest/gtest.h>

#include "core/maths/Randomizer.h"
#include "support/World.h"

namespace {

class Light : public testing::Test {
 protected:
  int Sky(Vector3i position) { return world.map.GetBlockData(position).SkyLight(); }
  int Lamp(Vector3i position) { return world.map.GetBlockData(position).BlockLight(); }
  void Place(int id, Vector3i position) { world.map.SetBlockAndRecompute(Cell(id), position, Announce::No); }

  // Three by three chunks with ground up to y = 63 and a hollow from 20 to 29. Down there no sky
  // light gets in until a test digs for it, so a lamp can be measured alone.
  World world{{.radius = 1, .ground = 64, .caveFrom = 20, .caveTo = 30}};
};

TEST_F(Light, FallsOffRoundATorchAndGoesWithIt) {
  Vector3i torch(15, 24, 8);  // at the border of its chunk
  Place(BlockSet::TORCH_ID, torch);
  EXPECT_EQ(Lamp(torch), 14);
  // One level is lost with each step. From x = 16 on the cells belong to the next chunk, so this
  // also checks the crossing.
  for (int far = 1; far < 14; ++far) EXPECT_EQ(Lamp(torch + Vector3i(far, 0, 0)), 14 - far) << far;
  world.Recount();

  Place(BlockSet::STONE_ID, torch + Vector3i::Left);
  // The straight way would be 2 steps and leave 12. Round the stone it is 4 steps: 14 - 4 = 10.
  EXPECT_EQ(Lamp(torch + Vector3i::Left * 2), 10);  // round the stone
  world.Recount();

  // Another one keeps its own light.
  Place(BlockSet::TORCH_ID, torch + Vector3i(-6, 0, 0));
  world.map.RemoveBlock(torch);
  // The light of the removed torch has to go first, and then that of the other one has to flow
  // back in: 6 steps away, 14 - 6 = 8.
  EXPECT_EQ(Lamp(torch), 8);
  world.Recount();
}

TEST_F(Light, ComesDownAShaftAndIsShutOut) {
  // The last block, at y = 30, opens the roof of the hollow.
  for (int y = 63; y >= 30; --y) world.map.RemoveBlock({4, y, 4});
  // Sky light loses nothing on its way straight down; two cells to the side it has lost 2.
  EXPECT_EQ(Sky({4, 25, 4}), 15);
  EXPECT_EQ(Sky({6, 25, 4}), 13);
  world.Recount();
  Place(BlockSet::STONE_ID, {4, 100, 4});
  // A block high above the ground closes the column. Light still enters from the sides at the
  // surface, but loses a level with each step down and is used up long before the hollow; 1 is
  // what a dark cell keeps.
  EXPECT_EQ(Sky({4, 25, 4}), 1);
  world.Recount();
}

TEST_F(Light, OfSlabsIsThatOfTheirBrightestSideButNotFromBelow) {
  Vector3i slab(4, 24, 4);
  Place(BlockSet::SLAB_ID, slab);
  Place(BlockSet::TORCH_ID, slab + Vector3i(5, 0, 0));
  // The slab takes the level of its brightest neighbour without losing a step: the cell towards
  // the torch is 4 steps away, 14 - 4 = 10.
  EXPECT_EQ(Lamp(slab), 10);
  // The cell on the far side would have 8 if light went straight through. The way round takes 8
  // steps and leaves 6.
  EXPECT_EQ(Lamp(slab + Vector3i::Right), 6);  // round the slab, not through it
  Place(BlockSet::TORCH_ID, slab + Vector3i::Down);
  // The torch below touches the slab with 14, but that side does not count. Its light goes one
  // step aside and one up, reaches the slab's side with 12, and that is the level taken.
  EXPECT_EQ(Lamp(slab), 12);
}

TEST_F(Light, LeavesNothingBehindWhenItsSourcesGoOnBothSidesOfABorder) {
  Place(BlockSet::DIRT_ID, {1, 64, 7});
  for (int x : {-1, 0}) Place(BlockSet::TORCH_ID, {x, 64, 7});
  {
    Map::LightLater later(world.map);
    // The border lies between x = -1 and x = 0, so sources of two chunks go out in the same batch,
    // and neither may light the other's cells again.
    for (int x : {1, -1, 0}) world.map.RemoveBlock({x, 64, 7});
  }
  EXPECT_EQ(Lamp({2, 64, 7}), 1);
  world.Recount();
}

TEST_F(Light, OfALampReachesPastTheChunkInWhichAnotherWentOut) {
  // The old lamp's 15 levels end at z = 13, inside chunk 0, while the new one reaches z = 27 in
  // the chunk after it. The light must spread further than the cells that were darkened.
  const Vector3i gone(8, 64, -1), lamp(8, 64, 13);
  Place(BlockSet::GLOW_STONE_ID, gone);
  {
    Map::LightLater later(world.map);
    world.map.RemoveBlock(gone);
    Place(BlockSet::GLOW_STONE_ID, lamp);
  }
  EXPECT_EQ(Lamp(lamp + Vector3i::Forward * 3), 12);
  world.Recount();
}

TEST_F(Light, EqualsARecountAfterAnyChangesRoundACorner) {
  Randomizer random(1);
  // Three zeros among seven entries, so that nearly half of the steps remove a block.
  constexpr int kBlocks[] = {0, 0, 0, BlockSet::STONE_ID, BlockSet::STONE_ID, BlockSet::TORCH_ID, BlockSet::GLASS_ID};
  for (int batch = 0; batch < 40 && !HasFailure(); ++batch) {
    {
      Map::LightLater later(world.map);
      for (int i = 0; i < 60; ++i) {
        // The cells lie round the corner where four chunks meet, and on both sides of the surface.
        const Vector3i position{random.Next(-3, 3), random.Next(60, 66), random.Next(-3, 3)};
        const int id = batch % 4 == 3 ? 0 : kBlocks[random.Next(7)];  // now and then a blast
        // The cast gives both branches the type void, because RemoveBlock() returns a value and
        // Place() does not.
        id == 0 ? void(world.map.RemoveBlock(position)) : Place(id, position);
      }
    }
    world.Recount();
  }
}

// In a hollow under a thin roof, lamps and holes in the roof go while others come, up to a chunk away.
TEST(LightOfAHollow, EqualsARecountWhenItsSourcesChangePlaces) {
  // The hollow ends at y = 62, which leaves a roof one block thick at y = 63.
  World world({.radius = 1, .ground = 64, .caveFrom = 50, .caveTo = 63});
  Randomizer random(1);
  std::vector<Vector3i> sources;
  for (int batch = 0; batch < 40 && !testing::Test::HasFailure(); ++batch) {
    {
      Map::LightLater later(world.map);
      // Takes the sources of the last batch and leaves an empty list for the new ones. Both
      // changes fall under the same `later`, so old light goes while new light comes.
      for (Vector3i old : std::exchange(sources, {})) {
        // The height tells the two kinds apart: a lamp lies below 63 and is removed, a hole lies
        // at 63 and is closed with stone.
        if (old.y < 63) world.map.RemoveBlock(old);
        if (old.y == 63) world.map.SetBlockAndRecompute(Cell(BlockSet::STONE_ID), old, Announce::No);
      }
      for (int i = 0; i < 3; ++i) {
        const bool isHole = random.Next(2);
        const Vector3i place{random.Next(-16, 16), isHole ? 63 : random.Next(50, 63), random.Next(-16, 16)};
        sources.push_back(place);
        if (isHole) world.map.RemoveBlock(place);
        if (!isHole) world.map.SetBlockAndRecompute(Cell(BlockSet::GLOW_STONE_ID), place, Announce::No);
      }
    }
    world.Recount();
  }
}

TEST_F(Light, ThatTheSkySendsIntoTheNextChunkHasItStoredAgain) {
  // Stops at y = 31, so one block still closes the hollow.
  for (int y = 63; y > 30; --y) world.map.RemoveBlock({15, y, 4});
  const ChunkPtr beside = world.map.GetChunk({1, 0}), far = world.map.GetChunk({-1, 0});
  beside->WasChanged = far->WasChanged = false;
  world.map.RemoveBlock({15, 30, 4});
  // Reads the flag and clears it in one step, ready for the second change.
  EXPECT_TRUE(beside->WasChanged.exchange(false));
  // Shutting the light out changes the neighbour's cells just as letting it in did.
  Place(BlockSet::STONE_ID, {15, 63, 4});
  EXPECT_TRUE(beside->WasChanged);
  // Its nearest cell, x = -1, is 16 steps from the shaft and out of reach of level 15.
  EXPECT_FALSE(far->WasChanged);
}

// Nothing but the light of the cell itself may change: a block placed meanwhile stays.
TEST_F(Light, IsNotWrittenOverAnotherBlock) {
  ChunkContent& content = *world.map.GetChunk({0, 0})->Content();
  BlockData seen = content.GetBlock(0);
  content.SetBlock(Cell(BlockSet::GLASS_ID), 0);
  // The write names the cell it expects to find. Glass has taken its place since, so the call
  // refuses and leaves the cell alone.
  EXPECT_FALSE(content.SetSkyLight(9, seen, 0));
  EXPECT_EQ(content.GetBlock(0), Cell(BlockSet::GLASS_ID));
}

TEST(ChunkLight, ReachesUnderRoofsOnceForEachChunk) {
  World world({.radius = 1});
  Map& map = world.map;
  ChunkPtr chunk = World::MakeChunk({0, 0}, {});
  for (int x = 2; x < 14; ++x) {
    for (int z = 0; z < 16; ++z) {
      chunk->SetBlock(Cell(BlockSet::STONE_ID), x, 68, z);
      // Set by hand along with the roof, so that the column counts as covered from 68 down.
      chunk->SetHeight(x, z, 69);
      for (int y = 64; y < 68; ++y) chunk->SetBlock(BlockData(0, 0, 0, 1), x, y, z);
    }
  }
  map.Clear();
  for (Vector2i way : {Vector2i(-1, 0), Vector2i(1, 0), Vector2i(0, -1), Vector2i(0, 1)})
    map.SetChunk(World::MakeChunk(way, {}));
  map.SetChunk(chunk);
  EXPECT_EQ(LightComputer::GetAlphaBlockLightLevel({7, 65, 8}), 0);

  LightComputer::ComputeLightForChunk({0, 0}, Chunklet::DirtyStatus::LightDirty);
  // The open column at x = 1 has 15, so x = 2 gets 14.
  EXPECT_EQ(map.GetBlockData(2, 66, 8).SkyLight(), 14);
  // Six steps from x = 1 leave 9; the other edge, at x = 14, is a step further away and would give
  // 8.
  EXPECT_EQ(map.GetBlockData(7, 66, 8).SkyLight(), 9);
  EXPECT_TRUE(chunk->LightCalculated);
  for (const ChunkPtr& beside : map.Chunks())
    LightComputer::ComputeLightForChunk(beside->Position(), Chunklet::DirtyStatus::LightDirty);
  world.Recount();
}

// A chunk that was never changed is made anew whenever it comes back, between neighbours that were lit long ago.
TEST(ChunkLight, CrossesTheBorderFromChunksThatAreLit) {
  World::Options options{.radius = 1, .ground = 64, .caveFrom = 40, .caveTo = 44};
  World world(options);
  Map& map = world.map;
  for (int y = 63; y >= 44; --y) map.RemoveBlock({15, y, 8});  // a shaft beside chunk (1, 0)
  EXPECT_EQ(map.GetBlockData(17, 41, 8).SkyLight(), 13);

  // Moves the window one chunk aside, so that the chunks at x = 1 leave; the next line moves it
  // back and finds their places empty.
  map.Resize(Bounds2i({-1, 0}, 1));
  for (Vector2i position : map.Resize(Bounds2i({0, 0}, 1)).New) {
    map.SetChunk(World::MakeChunk(position, options));
    // The new chunk has no opening of its own. Its light has to come in from chunk (0, 0), which
    // was lit before and is not computed again.
    LightComputer::ComputeLightForChunk(position, Chunklet::DirtyStatus::LightDirty);
  }
  EXPECT_EQ(map.GetBlockData(17, 41, 8).SkyLight(), 13);
  world.Recount();
}

TEST(LightLevels, FollowTheTimeOfDay) {
  World world({.radius = 0, .ground = 64, .caveFrom = 20, .caveTo = 30});
  auto place = [&](int id, Vector3i position) { world.map.SetBlockAndRecompute(Cell(id), position, Announce::No); };
  Vector3i outside(1, 70, 1), dark(8, 25, 8), stone(1, 10, 1);
  place(BlockSet::TORCH_ID, {3, 70, 1});
  EXPECT_EQ(LightComputer::GetBlockLightLevel(outside), 15);
  // Nothing is loaded there, and such a place reads as 1.
  EXPECT_EQ(LightComputer::GetBlockLightLevel({100, 70, 1}), 1);
  EXPECT_EQ(LightComputer::GetAlphaBlockLightLevel(stone), 255);
  LightComputer::SetSkyLightOffset(-11);
  // The sky falls to 15 - 11 = 4, and the torch two steps away gives 12. The brighter one counts.
  EXPECT_EQ(LightComputer::GetBlockLightLevel(outside), 12);  // the torch
  // The torch is 14 steps away and gives nothing here, so the 4 of the sky remains.
  EXPECT_EQ(LightComputer::GetBlockLightLevel(outside + Vector3i(8, 0, 8)), 4);
  // The offset would take this cell below zero, but the level stops at 1.
  EXPECT_EQ(LightComputer::GetBlockLightLevel(dark), 1);
  LightComputer::SetSkyLightOffset(0);
}

TEST(LightLevels, HaveTheBrightnessOfTheChosenDark) {
  struct Case {
    float dark;
    int level;
    float expected;
  };
  for (const auto& [dark, level, expected] : std::vector<Case>{{0.8f, 15, 1},
                                                               {0.8f, 14, 0.905389f},
                                                               {0.8f, 1, 0.126292f},
                                                               {0.845f, 15, 1},
                                                               {0.845f, 1, 0.271713f},
                                                               {1, 1, 1},  // also stored, once
                                                               {0.835f, 14, 0.945f},
                                                               {0.835f, 1, 0.23f}}) {
    LightComputer::SetLightCoef(dark);
    EXPECT_NEAR(LightComputer::LightCoef(level), expected, 1e-5f) << dark << " " << level;
  }
  LightComputer::SetUnknownLightIntensity(-11);
  EXPECT_EQ(LightComputer::LightCoef(0), LightComputer::LightCoef(2));
  // The loop has left its last dark value in force. An intensity too low ends at level 0 and one
  // too high at full brightness.
  EXPECT_EQ(LightComputer::GetLightIntensity(-20), LightComputer::LightCoef(0));
  EXPECT_EQ(LightComputer::GetLightIntensity(5), 1);
  LightComputer::SetUnknownLightIntensity(0);
}

}  // namespace
