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
