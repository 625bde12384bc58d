#include "support/Meadow.h"

using testing::FloatNear;

namespace {

constexpr float kClose = 0.001f;

// Looks along the scene's +z.
TEST(Movement, ClimbsStepsAndStopsAtWalls) {
  struct Case {
    int wall;  // blocks high
    float stepHeight;
    float height;  // above the ground in the end
    bool isPast;
  };
  for (const Case& test : {Case{0, 1, 0, true}, {1, 1, 1, true}, {2, 1, 0, false}, {1, 0.5f, 0, false}}) {
    Meadow meadow;
    for (int x = -3; x <= 3; ++x)
      for (int z = 3; z <= 12; ++z)
        for (int y = 0; y < test.wall; ++y) meadow.Put({x, 64 + y, z}, BlockSet::STONE_ID);
    Walker& walker = meadow.Add<Walker>({0, kGround, 0});
    walker.StepHeight = test.stepHeight;
    walker.MoveStrafing = 1;
    meadow.Tick(30);
    EXPECT_NEAR(walker.NextPosition().y, kGround + test.height, kClose) << test.wall;
    EXPECT_EQ(walker.NextPosition().z > 3, test.isPast) << test.wall;
    EXPECT_EQ(walker.IsCollidedHorizontally, !test.isPast);
    EXPECT_TRUE(walker.IsGrounded);
    EXPECT_NEAR(walker.NextPosition().x, 0, kClose);
  }
}

// A body that leans on a fence reaches into its cell, and the stub that takes the cell's place would not stop it.
TEST(Movement, NobodyWalksIntoAFenceThatIsNoLongerLoaded) {
  for (const int fence : {16, 20}) {  // beyond the border of the body's chunk, and in that chunk
    Meadow meadow;
    for (int x = 2; x <= 6; ++x) meadow.Put({x, 64, fence}, BlockSet::FenceId);
    SceneEntity& cow = EntityList::Instance()->Instantiate("Cow", {-4, kGround, float(fence) - 1.5f});
    cow.MoveEntity({0, 0, 2});
    const float leaning = cow.NextPosition().z;
    ASSERT_GT(cow.BoundingBox.MaxZ, float(fence) - 0.5f);
    meadow.map().Resize(Bounds2i({0, -1}, 1));
    cow.MoveEntity({0, 0, 0.1f});
    EXPECT_NEAR(cow.NextPosition().z, leaning, kClose) << fence;
  }
}

// The way across it is along z, and its wood is an eighth of a block thick.
TEST(Movement, AGateThatClosesHoldsWhoStandsInIt) {
  struct Case {
    float from;   // the gate's middle
    int wall;     // blocks from the gate, or 0 for none
    bool isPast;  // on the side of the higher z in the end
    float width = 0.9f;
    int stall = 0;  // has fences on both sides from there on, or 0 for none
  };
  for (const Case& test : {Case{-0.4f, 0, false},
                           {-0.03f, 0, false},
                           {0.03f, 0, true},
                           {0.4f, 0, true},
                           {-0.03f, -1, true},
                           {0.03f, 1, false},
                           {0.03f, 0, true, 1.4f},
                           {0.03f, 0, true, 1.4f, 5},
                           {0.03f, 0, true, 1.4f, 2}}) {
    SCOPED_TRACE(testing::Message() << test.from << " " << test.wall << " " << test.stall);
    Meadow meadow;
    const Vector3i gate(0, 64, 5);
    constexpr int kOpen = 4;
    for (int x = -3; x <= 3; ++x) meadow.Put({x, 64, 5}, BlockSet::FenceId);
    for (int z = test.stall; z > 0 && z <= 8; ++z)
      for (int x : {-1, 1}) meadow.Put({x, 64, z}, BlockSet::FenceId);
    meadow.Put(gate, BlockSet::FenceGateId, kOpen);
    if (test.wall) meadow.Put(gate + Vector3i(0, 0, test.wall), BlockSet::STONE_ID);
    Walker& walker = meadow.Add<Walker>({0, kGround, 5 + test.from});
    walker.SetSize(test.width, 1.75f);
    walker.SetPosition({0, kGround, 5 + test.from});
    meadow.Tick(2);

    meadow.Put(gate, BlockSet::FenceGateId);
    walker.MoveStrafing = test.isPast ? -1 : 1;
    meadow.Tick(30);
    const float reach = 0.0625f + test.width / 2;
    EXPECT_NEAR(walker.NextPosition().z, 5 + (test.isPast ? reach : -reach), 0.011f);
    EXPECT_NEAR(walker.BoundingBox.Size().x, test.stall ? 1 : test.width, kClose);
  }
}

// A fence reaches out for the fruit, to where the pig leans on it.
TEST(Movement, AFruitThatGrowsOnAPigLetsItOutButNotThroughTheWall) {
  struct Case {
    int wall;
    float width = 0.6f;
    int behind = 0;  // a block on the other side, which it reaches out for too
  };
  for (const auto& [wall, width, behind] :
       {Case{BlockSet::STONE_ID}, {BlockSet::FenceId}, {BlockSet::FenceId, 0.3f}, {BlockSet::FenceId, 0.3f, 1}}) {
    SCOPED_TRACE(testing::Message() << wall << " " << width << " " << behind);
    Meadow meadow;
    for (int x = -2; x <= 2; ++x) meadow.Put({x, 64, 7}, wall);
    if (behind) meadow.Put({0, 64, 8}, behind);
    Walker& pig = meadow.Add<Walker>({0, kGround, 4});
    pig.StepHeight = 0;
    pig.SetSize(width, 0.56f);
    pig.MoveStrafing = 1;
    meadow.Tick(60);
    meadow.Put({0, 64, 6}, BlockSet::PUMPKIN_ID);
    meadow.Tick(60);
    EXPECT_LT(pig.NextPosition().z, 7);
    pig.MoveStrafing = 0;
    pig.MoveForward = 1;
    meadow.Tick(10);  // a small one has to go round the fruit
    pig.MoveStrafing = -1;
    meadow.Tick(60);
    EXPECT_LT(pig.NextPosition().z, 5);
  }
}

// So an animal comes back with its chunk: whole, and looking out on the other side.
TEST(Movement, WhoIsPutIntoAFenceThatReachesOutStaysBeforeItsPost) {
  Meadow meadow;
  for (int x = -2; x <= 2; ++x) meadow.Put({x, 64, 7}, BlockSet::FenceId);
  meadow.Put({0, 64, 6}, BlockSet::PUMPKIN_ID);
  Walker& wolf = meadow.Add<Walker>({0, kGround, 6.78f});
  meadow.Tick(5);
  EXPECT_LT(wolf.NextPosition().z, 7);
}

TEST(Movement, WhoIsBuiltInFromTheFeetUpStaysUnderTheCeilingAndWalksOut) {
  Meadow meadow;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 9; ++z) meadow.Put({x, 66, z}, BlockSet::STONE_ID);
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  walker.SetSize(0.6f, 1.8f);
  for (const int y : {64, 65}) {
    meadow.Tick(5);
    meadow.Put({0, y, 0}, BlockSet::STONE_ID);
  }
  meadow.Tick(5);
  EXPECT_LE(walker.BoundingBox.MaxY, kGround + 2);
  walker.MoveStrafing = 1;
  meadow.Tick(30);
  EXPECT_GT(walker.NextPosition().z, 1);
  EXPECT_NEAR(walker.BoundingBox.Size().y, 1.8f, kClose);
}

TEST(Movement, GoesOnlySoFarAtOnce) {
  Meadow meadow;
  Walker& walker = meadow.Add<Walker>({0, 70, 0});
  walker.MoveEntity({0, 500, 0});
  EXPECT_NEAR(walker.NextPosition().y, 70 + 16, kClose);
}

TEST(Movement, SneakingPlayersStayOnTheEdge) {
  for (bool isPlayer : {true, false}) {
    Meadow meadow;
    meadow.Put({0, 64, 0}, BlockSet::STONE_ID);
    Walker& walker = meadow.Add<Walker>({0, kGround + 1, 0});
    if (isPlayer) walker.type = &EntityType::Player;
    walker.IsSneaking = true;
    walker.MoveStrafing = 0.3f;
    meadow.Tick(60);
    EXPECT_NEAR(walker.NextPosition().y, kGround + isPlayer, kClose);
  }
}

TEST(Movement, GoesAsFastInADiagonalAsStraight) {
  Meadow meadow;
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  walker.MoveFlying(1, 0, 0.1f);
  EXPECT_NEAR(glm::distance(walker.Motion, {0, 0, 0.1f}), 0, kClose);
  walker.Motion = Vector3(0);
  walker.MoveFlying(1, 1, 0.1f);
  EXPECT_NEAR(glm::length(walker.Motion), 0.1f, kClose);
  EXPECT_LT(walker.Motion.x, 0);
}

TEST(Movement, FlyersStopAtOnceAndSinkWhenAsked) {
  Meadow meadow;
  Walker& flyer = meadow.Add<Walker>({0, 80, 0});
  flyer.IsGravity = false;
  flyer.MoveStrafing = 1;
  meadow.Tick(5);
  EXPECT_GT(flyer.NextPosition().z, 0.05f);
  flyer.MoveStrafing = 0;
  meadow.Tick(1);
  EXPECT_EQ(flyer.Motion, Vector3(0));
  flyer.IsMoveDown = true;
  meadow.Tick(1);
  EXPECT_NEAR(flyer.NextPosition().y, 80 - 0.42f, kClose);
}

TEST(Movement, ClimbsLadders) {
  Meadow meadow;
  for (int y = 64; y < 70; ++y) {
    meadow.Put({0, y, 1}, BlockSet::STONE_ID);
    meadow.Put({0, y, 0}, BlockSet::LADDER_ID, 4);
  }
  Walker& walker = meadow.Add<Walker>({0, 68, 0});
  meadow.Tick(10);
  EXPECT_GT(walker.NextPosition().y, 68 - 10 * 0.15f - kClose);  // slides slowly
  EXPECT_LE(walker.FallDistance, 0.15f);
  walker.MoveStrafing = 1;
  meadow.Tick(10);  // to the wall
  const float height = walker.NextPosition().y;
  meadow.Tick(10);
  EXPECT_GT(walker.NextPosition().y, height + 1);
}

TEST(Movement, SwimsWithTheCurrentAndOntoTheBank) {
  Meadow meadow;
  for (int z = -2; z <= 2; ++z) meadow.map().RemoveBlock({0, 63, z});
  for (int z = -2; z <= 2; ++z) meadow.Put({0, 63, z}, BlockSet::WATER_ID, 0);
  Walker& walker = meadow.Add<Walker>({0, 62.6f, 0});
  meadow.Tick(2);
  EXPECT_TRUE(walker.IsInWater);
  walker.IsJumping = true;
  walker.MoveStrafing = 1;
  meadow.Tick(80);
  EXPECT_FALSE(walker.IsInWater);
  EXPECT_GT(walker.NextPosition().z, 2.5f);
  EXPECT_TRUE(walker.damages.empty());
}

TEST(Movement, NeighboursPushEachOtherApart) {
  Meadow meadow;
  Walker& left = meadow.Add<Walker>({-0.1f, kGround, 0});
  Walker& right = meadow.Add<Walker>({0.1f, kGround, 0});
  Walker& dead = meadow.Add<Walker>({5, kGround, 0});
  Walker& besideDead = meadow.Add<Walker>({5.2f, kGround, 0});
  dead.SetHealth(0);
  meadow.Tick(30);
  EXPECT_GT(right.NextPosition().x - left.NextPosition().x, 0.6f);
  EXPECT_NEAR(besideDead.NextPosition().x, 5.2f, kClose);
}

TEST(Movement, LeadsOutOfABlockThroughTheNearestFreeSide) {
  struct Case {
    Vector3 inside;  // from the middle of the cell
    Vector3i open;   // the only free neighbour, in the scene
    int axis;
    float sign;
  };
  for (const Case& test : {Case{{-0.4f, 0, 0}, {-1, 0, 0}, 0, -1},
                           {{-0.4f, 0, 0}, {1, 0, 0}, 0, 1},
                           {{0, 0, 0.3f}, {0, 0, 1}, 2, 1},
                           {{0, 0, 0.3f}, {0, 1, 0}, 1, 1}}) {
    Meadow meadow;
    const Vector3i cell(3, 50, 3);
    meadow.map().RemoveBlock(cell + test.open.InvertXCoord());
    Walker& stuck = meadow.Add<Walker>({0, 100, 0});
    stuck.SetSize(0.2f, 0.2f);
    const Vector3 point = Vector3i::Map2ScenePosition(cell) + test.inside;
    stuck.SetPosition(point);
    EXPECT_TRUE(stuck.PushOutOfBlocks(point));
    for (int axis = 0; axis < 3; ++axis) {
      const float push = stuck.Motion[axis] * test.sign;
      if (axis == test.axis) {
        EXPECT_TRUE(push >= 0.1f && push <= 0.3f) << push;
      } else {
        EXPECT_EQ(push, 0);
      }
    }
  }
}

}  // namespace
