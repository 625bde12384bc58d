/*
 * Checks where a player is put: Find looks for a free standing place near a column, and MakeFree
 * moves a given point out of blocks. The fixture is a single column of meadow whose lowest free
 * cell is at 64, and the tests add or remove blocks step by step, so later expectations build on
 * earlier ones.
 */
#include "render/streaming/StartPlace.h"

#include <gtest/gtest.h>

#include "support/World.h"
#include "terrain/Meadow.h"

using namespace BlockSet;

namespace {

class StartPlaceTest : public testing::Test {
 protected:
  StartPlaceTest() {
    map.Init(Bounds2i({0, 0}, 0), Bounds2i::Infinite, 0);
    map.SetChunk(std::make_shared<Chunk>(Vector2i(), Meadow(BiomeGenBase::Plains, 64)));
  }
  void Put(int id, Vector3i position) { map.SetBlockAndRecompute(Cell(id), position, Announce::No); }

  Map map;
};

TEST_F(StartPlaceTest, StandsOnOpenGroundButNotOnTrees) {
  EXPECT_EQ(StartPlace::Find(map, {5, 80, 5}), Vector3i(5, 64, 5));
  Put(WOOD_ID, {5, 64, 5});
  EXPECT_EQ(StartPlace::Find(map, {5, 80, 5}), Vector3i(5, 64, 6));  // in front of the trunk
  Put(STONE_ID, {5, 65, 6});                                         // no room for a head
  EXPECT_EQ(StartPlace::Find(map, {5, 80, 5}), Vector3i(5, 64, 4));
  // The cell at (5, 64, 6) is still barred by the stone at head height, so all four sides are
  // closed.
  for (Vector3i beside : {Vector3i(5, 64, 4), {4, 64, 5}, {6, 64, 5}}) Put(WOOD_ID, beside);
  EXPECT_EQ(StartPlace::Find(map, {5, 80, 5}), Vector3i(5, 65, 5));  // nowhere else: on top
  for (int y : {65, 66}) Put(GLASS_ID, {5, y, 5});
  EXPECT_EQ(StartPlace::Find(map, {5, 80, 5}), Vector3i(5, 67, 5));
}

TEST_F(StartPlaceTest, RisesOutOfTheGroundAndKeepsOffWalls) {
  const Vector3 buried(-5, 60, 5), raised = StartPlace::MakeFree(map, buried);
  EXPECT_EQ(Vector3i::Scene2MapPosition(raised), Vector3i(5, 64, 5));
  // Cells are centred on whole numbers, so cell 64 begins at 63.5 and the feet may rest below 64.
  EXPECT_LT(raised.y, 64);  // only as far as it takes

  Put(STONE_ID, {6, 64, 5});
  // The wall's face is at scene x = -5.5. A body at -5.3 is 0.2 away and is moved to -5.2, 0.3
  // away; one at -4.9 is far enough and stays.
  EXPECT_LT(glm::distance(StartPlace::MakeFree(map, {-5.3f, 64, 5.1f}), Vector3(-5.2f, 64, 5.1f)), 1e-4f);
  EXPECT_LT(glm::distance(StartPlace::MakeFree(map, {-4.9f, 64, 5.1f}), Vector3(-4.9f, 64, 5.1f)), 1e-4f);
}

TEST_F(StartPlaceTest, LeavesNobodyInAHollowWhoCannotDigHisWayOut) {
  // A solid block of stone up to 70, so 71 is the first free height. The hollow at 66 and 67 is
  // just tall enough to stand in.
  for (int x = 3; x <= 8; ++x)
    for (int y = 64; y <= 70; ++y)
      for (int z = 3; z <= 8; ++z) Put(STONE_ID, {x, y, z});
  for (int y : {66, 67}) map.RemoveBlock({5, y, 5});
  const auto heightOf = [&](bool canDig) {
    return Vector3i::Scene2MapPosition(StartPlace::MakeFree(map, {-5, 64, 5}, canDig)).y;
  };
  EXPECT_EQ(heightOf(true), 66);
  EXPECT_EQ(heightOf(false), 71);
  for (int y : {66, 67}) {  // a way out, with a door
    // Leads from the hollow at z = 5 through z = 4 to the door in the outer wall at z = 3. A
    // closed door counts as a way out.
    map.RemoveBlock({5, y, 4});
    Put(CLOSED_WOOD_DOOR_ID, {5, y, 3});
  }
  EXPECT_EQ(heightOf(false), 66);
}

}  // namespace
