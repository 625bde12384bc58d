#include "player/Player.h"

#include <gmock/gmock.h>

#include "engine/Errors.h"
#include "support/Camp.h"

using namespace BlockSet;

TEST(Player, TellsWhereHeLooks) {
  Camp camp;
  using enum CardinalDirections;
  struct Case {
    float yaw;
    CardinalDirections direction;
    Vector2i way;
  };
  for (const Case& c : std::vector<Case>{{0, North, Vector2i::Forward},
                                         {44.9f, North, Vector2i::Forward},
                                         {45.4f, East, Vector2i::Left},
                                         {180, South, Vector2i::Back},
                                         {270, West, Vector2i::Right},
                                         {315.2f, North, Vector2i::Forward},
                                         {359, North, Vector2i::Forward}}) {
    camp.player.Look(FromEuler({50, c.yaw, 0}));
    EXPECT_EQ(camp.player.GetPlayerDirection(), c.direction) << c.yaw;
    EXPECT_EQ(camp.player.FaceDirection(), c.way) << c.yaw;
  }
}

TEST(Player, WalksWhereHeLooksAndKeepsToEdgesWhileHeSneaks) {
  Camp camp;
  camp.player.Look(FromEuler({60, 90, 0}));  // towards +x of the scene
  camp.player.SetStrafingAndForward(1, 0);
  camp.Tick(20);
  EXPECT_GT(camp.player.NextPosition().x, 3);
  EXPECT_NEAR(camp.player.NextPosition().z, 0, 1e-3f);

  for (int x = -8; x > -12; --x) camp.map().RemoveBlock({x, 63, 0});
  camp.player.Crouch();
  camp.Tick(60);
  EXPECT_NEAR(camp.player.NextPosition().y, kGround, 1e-3f);
  camp.player.CrouchReleased();
  camp.Tick(8);
  EXPECT_LT(camp.player.NextPosition().y, kGround);
}

TEST(Player, FliesAsLongAsHeIsPushed) {
  Camp camp(GameType::Creative);
  camp.player.IsGravity = false;
  camp.player.IsJumping = true;
  camp.Tick(10);
  EXPECT_NEAR(camp.player.NextPosition().y, kGround + 10 * 0.42f, 0.01f);
  camp.player.JumpReleased();
  camp.Tick(10);
  EXPECT_NEAR(camp.player.NextPosition().y, kGround + 10 * 0.42f, 0.01f);
  camp.player.IsMoveDown = true;
  camp.Tick(5);
  EXPECT_NEAR(camp.player.NextPosition().y, kGround + 5 * 0.42f, 0.01f);
}

TEST(Player, StrikesOnceASecond) {
  Camp camp;
  Walker& enemy = camp.Add<Walker>({-3, kGround, 0});
  camp.Hold(IRON_SWORD_ID);
  for (int tick = 0; tick < 41; ++tick) {
    camp.player.AttackTarget(enemy);
    camp.Tick();
  }
  EXPECT_THAT(enemy.damages, testing::ElementsAre(6, 6, 6));
}

TEST(Player, IsStoredAsHeIs) {
  Camp camp;
  camp.Hold(STONE_ID, 3);
  camp.Hold(IRON_SWORD_ID);
  camp.player.SetFoodLevel(12);
  camp.player.SetHealth(7);
  camp.player.SpawnBedPosition = {1, 2, 3};
  camp.player.Look(FromEuler({10, 200, 0}));
  const PlayerState state = camp.player.State();
  EXPECT_EQ(state.hotBar[1], state.mainInventory[1]);  // stored by being the same

  camp.player.Restore(PlayerState());
  camp.player.Restore(state);
  camp.player.SetCurrentItem(state.currentItem);
  const PlayerState again = camp.player.State();
  EXPECT_EQ(again.mainInventory, state.mainInventory);
  EXPECT_EQ(again.currentItem, 1);
  EXPECT_EQ(again.foodLevel, 12);
  EXPECT_EQ(again.health, 7);
  EXPECT_EQ(again.spawnBedPosition, Vector3i(1, 2, 3));
  EXPECT_NEAR(camp.player.Yaw(), 200, 0.01f);
}

// ---- Riding ----

TEST(Player, SteersASaddledHorseAndGetsOffWhenItGoes) {
  Camp camp;
  HobbyHorse& horse = camp.Add<HobbyHorse>({3, kGround, 3});
  horse.isSaddled = true;
  camp.player.StartRiding(horse);
  EXPECT_TRUE(camp.player.IsControlHorse());
  EXPECT_NEAR(camp.player.Height(), 2.75f, 1e-4f);
  EXPECT_EQ(LivingEntity::MaxWalkSpeedMultiplier, 2);
  camp.player.SetStrafingAndForward(1, 0);
  camp.Tick(20);
  EXPECT_LT(glm::distance(horse.Position(), camp.player.Position()), 1.1f);
  EXPECT_GT(horse.Position().z, 6);

  horse.Dispose();
  EXPECT_FALSE(camp.player.IsRidingHorse());
  EXPECT_NEAR(camp.player.Height(), 1.8f, 1e-4f);
  EXPECT_EQ(LivingEntity::MaxWalkSpeedMultiplier, 1);
}

TEST(Player, IsCarriedByAHorseWithoutASaddleAndSurvivesIt) {
  Camp camp;
  HobbyHorse& horse = camp.Add<HobbyHorse>({3, kGround, 3});
  camp.player.StartRiding(horse);
  EXPECT_FALSE(camp.player.IsControlHorse());
  EXPECT_EQ(camp.player.Object().LocalPosition(), Vector3(0, 0.45f, 0));
  horse.Dispose();
  camp.Tick(2);
  ASSERT_TRUE(Player::Instance());
  EXPECT_EQ(camp.player.Object().Parent(), nullptr);
  EXPECT_NEAR(camp.player.NextPosition().x, 4, 1e-3f);  // to the right of it
}

TEST(Player, LeavesNoHorseBehindInTheNextWorld) {
  {
    Camp camp;
    HobbyHorse& horse = camp.Add<HobbyHorse>({3, kGround, 3});
    horse.isSaddled = true;
    camp.player.StartRiding(horse);
    EXPECT_THROW(Player::Make(), InvalidOperationError);
  }
  EXPECT_EQ(Player::Instance(), nullptr);
  Camp camp;
  EXPECT_FALSE(camp.player.IsControlHorse());
  EXPECT_EQ(LivingEntity::MaxWalkSpeedMultiplier, 1);
}

TEST(Player, GetsOffWhereNothingIsInTheWay) {
  struct Case {
    std::vector<Vector3i> walls;  // round the horse's feet, in the map
    Vector3 way;
  };
  const Vector3i right(-1, 0, 0), left(1, 0, 0), behind(0, 0, -1), before(0, 0, 1);
  for (const Case& test : std::vector<Case>{{{}, {1, 0, 0}},
                                            {{right}, {-1, 0, 0}},
                                            {{right, left}, {0, 0, -1}},
                                            {{right, left, behind}, {0, 0, 1}},
                                            {{right, left, behind, before}, {0, 0, 0}}}) {
    Camp camp;
    HobbyHorse& horse = camp.Add<HobbyHorse>({3, kGround, 3});
    horse.isSaddled = true;
    for (Vector3i wall : test.walls) camp.Put(Vector3i(-3, 64, 3) + wall, STONE_ID);
    camp.player.StartRiding(horse);
    camp.player.DismountRidingEntity();
    EXPECT_LT(glm::distance(camp.player.NextPosition(), Vector3(3, kGround, 3) + test.way), 1e-3f) << test.walls.size();
  }
}

// While the body glides up a step, it is shown in it.
TEST(Player, GetsOffBesideAHorseThatClimbs) {
  for (int frames = 20; frames < 50; ++frames) {
    Camp camp;
    for (int z = 2; z < 14; ++z)
      for (int x = -3; x <= 3; ++x)
        for (int y = 64; y < 64 + z / 2; ++y) camp.Put({x, y, z}, STONE_ID);
    HobbyHorse& horse = camp.Add<HobbyHorse>({0, kGround, 0});
    horse.isSaddled = true;
    camp.player.StartRiding(horse);
    camp.player.SetStrafingAndForward(1, 0);
    for (int i = 0; i < frames; ++i) camp.Frame();
    camp.player.DismountRidingEntity();
    EXPECT_GT(camp.player.Position().x, 0.9f) << frames;
  }
}

TEST(Player, GetsOffOnHisSideOfAClosedDoor) {
  for (int door = 0; door < 4; ++door) {
    Camp camp;
    HobbyHorse& horse = camp.Add<HobbyHorse>({3, kGround, 3});
    camp.Put({-4, 64, 3}, CLOSED_WOOD_DOOR_ID, door);
    camp.Put({-4, 65, 3}, CLOSED_WOOD_DOOR_ID, door | 8);
    camp.player.StartRiding(horse);
    horse.Dispose();
    std::vector<AABB> between;
    const Vector3 wayBack = Vector3(3, kGround, 3) - camp.player.NextPosition();
    camp.map().GetCollidingBoundingBoxes(camp.player.BoundingBox.AddCoord(wayBack), between);
    EXPECT_THAT(between, testing::IsEmpty()) << door;
  }
}

TEST(Player, RidesOutOfALowStableButNotThroughItsRoof) {
  Camp camp;
  for (int x = -2; x <= 2; ++x)
    for (int z = -2; z <= 2; ++z) camp.Put({x, 66, z}, STONE_ID);
  HobbyHorse& horse = camp.Add<HobbyHorse>({0, kGround, 0});
  horse.isSaddled = true;
  camp.player.StartRiding(horse);
  const auto headroom = [&] { return 65.5f - camp.player.Head->Position().y; };
  EXPECT_GT(headroom(), 0.1f);
  for (int i = 0; i < 40; ++i) {
    camp.player.DoJump();
    camp.Tick();
    ASSERT_LE(camp.player.BoundingBox.MaxY, 65.5f);
  }
  camp.player.SetStrafingAndForward(1, 0);
  camp.Tick(20);
  EXPECT_GT(camp.player.NextPosition().z, 3);
  EXPECT_NEAR(camp.player.Height(), 2.75f, 1e-3f);
  EXPECT_LT(headroom(), 0);
}

// ---- Coming back ----

TEST(Player, ComesBackAtHisBedOrNearTheStart) {
  Camp camp;
  for (int x = -13; x <= 13; ++x)
    for (int z = -13; z <= 13; ++z) camp.Put({x, 64, z}, DIRT_WITH_GRASS_ID);

  camp.player.SpawnWorldPosition = {0, 64, 0};
  for (int i = 0; i < 20; ++i) {
    const Vector3i place = camp.player.GetRespawnPosition();
    EXPECT_EQ(place.y, 65);
    EXPECT_LE(std::max(std::abs(place.x), std::abs(place.z)), 10);
  }
  camp.player.SpawnBedPosition = {5, 65, 5};
  EXPECT_EQ(camp.player.GetRespawnPosition(), Vector3i(5, 65, 5));
  camp.Put({5, 66, 5}, STONE_ID);  // somebody has built on it
  camp.Put({5, 65, 6}, STONE_ID);
  EXPECT_EQ(camp.player.GetRespawnPosition(), Vector3i(5, 65, 4));
  for (int x = 4; x <= 6; ++x)
    for (int y = 65; y <= 68; ++y)
      for (int z = 4; z <= 6; ++z) camp.Put({x, y, z}, STONE_ID);  // all round it
  EXPECT_EQ(camp.player.GetRespawnPosition(), Vector3i(5, 69, 5));
}

TEST(Player, StandsOnHisBedOrUnderALowRoofBesideIt) {
  Camp camp;
  camp.Put({5, 64, 5}, BED_ID, 2);
  camp.Put({5, 64, 6}, BED_ID, 10);
  camp.player.SpawnBedPosition = {5, 64, 5};
  for (const bool isLow : {false, true}) {
    if (isLow) {
      for (int x = 2; x <= 8; ++x)
        for (int z = 2; z <= 8; ++z) camp.Put({x, 66, z}, STONE_ID);
    }
    camp.player.RestorePlayerPosition(camp.player.GetRespawnPosition());
    camp.Tick(20);
    EXPECT_NEAR(camp.player.NextPosition().y, isLow ? kGround : kGround + 0.57f, 0.02f);
    EXPECT_NEAR(camp.player.Height(), 1.8f, 1e-3f);
  }
}

TEST(Player, ForgetsTheFallThatKilledHim) {
  Camp camp;
  camp.player.SetPosition(Vector3(0, 90, 0));
  camp.Tick(20);
  EXPECT_GT(camp.player.FallDistance, 5);
  camp.player.SetHealth(0);
  camp.Tick();
  camp.player.RestorePlayerPosition({0, 64, 0});
  camp.Tick(10);
  EXPECT_EQ(camp.player.Health(), 20);
}

TEST(Player, IsListedAgainWhenItsChunkIsReplaced) {
  Camp camp;
  camp.Tick();
  camp.map().Clear();
  camp.Tick();
  camp.map().SetChunk(World::MakeChunk({0, 0}, {}));
  camp.Tick(2);
  EXPECT_THAT(camp.In({0, 0}), testing::ElementsAre("Player"));
}

TEST(Player, SendsHisPoseOnlyWhenItHasChanged) {
  Camp camp;
  Vector3 position;
  float yaw;
  EXPECT_TRUE(camp.player.GetCurrentPositionAndRotation(position, yaw));
  EXPECT_EQ(position, Vector3(0.5f, kGround + 1.6f, 0.5f));
  camp.player.SetPosition(Vector3(0.09f, kGround, 0));
  EXPECT_FALSE(camp.player.GetCurrentPositionAndRotation(position, yaw));
  camp.player.Look(FromEuler({0, 1, 0}));
  EXPECT_TRUE(camp.player.GetCurrentPositionAndRotation(position, yaw));
  EXPECT_NEAR(yaw, 0.02f, 1e-4f);
}

TEST(Player, LosesTheBedSpawnWithEitherHalfOfThatBed) {
  Camp camp;
  const auto breakBedAt = [&](int x, int z) { BlockSet::Get(BlockSet::BED_ID).BreakBlock(camp.map(), {x, 64, z}); };
  for (int z : {5, 6}) {
    for (int x : {5, 8}) {
      camp.Put({x, 64, 5}, BlockSet::BED_ID, 2);
      camp.Put({x, 64, 6}, BlockSet::BED_ID, 10);
    }
    camp.player.SpawnBedPosition = {5, 64, 5};
    breakBedAt(8, z);
    EXPECT_TRUE(camp.player.HasBed());
    breakBedAt(5, z);
    EXPECT_EQ(camp.player.SpawnBedPosition, Vector3i(-1, -1, -1));
  }
}
