// How monsters find, chase and hurt the player.
#include <algorithm>
#include <numeric>

#include "entities/ai/CombatTasks.h"
#include "entities/mobs/Slime.h"
#include "support/Pasture.h"

using namespace BlockSet;
using testing::IsEmpty;

namespace {

// Food level 10 keeps lost health lost, so IsHurt stays true after a single blow until Heal is
// called. A test that waits for another blow must heal first.
struct Night : testing::Test, Pasture {
  Night() {
    LetNightFall();
    player.SetFoodLevel(10);  // no healing
  }
  bool IsHurt() const { return player.Health() < 20; }
  // Also puts the player back and stops all motion, so that what one blow did to the player does
  // not reach into the next measurement.
  void Heal(Vector3 feet = {0, kGround, 0}) {
    player.SetHealth(20);
    player.SetPosition(feet);
    player.Motion = Vector3(0);
  }
};

TEST_F(Night, AZombieReachesThePlayerWhereverInABlockThePlayerStands) {
  // Steps of an eighth are exact in a float, so this runs from 0 to 0.875 without drift: eight
  // places, each tried from two sides.
  for (float offset = 0; offset < 1; offset += 0.125f) {
    for (float side : {-4.0f, 4.0f}) {
      Heal({offset, kGround, offset});
      Mob& zombie = Spawn("Zombie", {offset, kGround, side});
      EXPECT_GT(Within(120, [&] { return IsHurt(); }), 0) << offset << " from " << side;
      zombie.Dispose();
    }
  }
}

TEST_F(Night, BlowsAreAtLeastASecondApart) {
  Spawn("Spider", {0, kGround, 0.5f});
  std::vector<int64_t> blows;
  // The condition is false each time, so Within runs its full length and serves as a hook. Healing
  // after each look makes one entry stand for one new blow and brings the player back within
  // reach.
  Within(100, [&] {
    if (IsHurt()) blows.push_back(clock.Ticks());
    Heal();
    return false;
  });
  // Fewer blows would give too few gaps to judge, and with none the search below would start past
  // the end.
  ASSERT_GE(blows.size(), 4u);
  // Works in place: the first entry stays a point in time and the others become gaps. Ticks 105,
  // 125, 146 turn into 105, 20, 21, which is why the minimum is sought from the second entry on.
  std::adjacent_difference(blows.begin(), blows.end(), blows.begin());
  EXPECT_EQ(*std::min_element(blows.begin() + 1, blows.end()), 20);
}

TEST_F(Night, TheBlowComesAfterTheTurnUnlessEitherIsGoneByThen) {
  Mob& zombie = SpawnDull("Zombie", {0, kGround, 1});  // with its back to the player
  zombie.AttackEntityAsMob(player);
  EXPECT_NEAR(Within(30, [&] { return IsHurt(); }), 20, 2);

  Mob& cow = SpawnDull("Cow", {0, kGround, 4});
  // The blow is still pending when the cow goes after two ticks. The 30 ticks that follow outlast
  // the turn of about 20, so the blow falls due with no victim; getting through that without a
  // crash is the whole check.
  zombie.AttackEntityAsMob(cow);
  Tick(2);
  cow.Dispose();
  Tick(30);

  // The first blow left the player hurt, which would satisfy IsHurt at once. This time the
  // attacker dies before its turn is over, and -1 means that the condition never came true.
  Heal();
  zombie.AttackEntityAsMob(player);
  zombie.DamageEntity(20, nullptr);
  EXPECT_EQ(Within(30, [&] { return IsHurt(); }), -1);
}

TEST_F(Night, MonstersSeeSixteenBlocksAndSpidersOnlyInTheDark) {
  // 15 and 19 lie on either side of the limit of 16.
  Mob& near = Spawn("ZombiePigman", {0, kGround, 15});
  Mob& far = Spawn("ZombiePigman", {0, kGround, 19});
  Mob& spider = Spawn("Spider", {14, kGround, 0});
  Tick(7);
  EXPECT_EQ(near.AttackTarget(), &player);
  EXPECT_EQ(far.AttackTarget(), nullptr);
  EXPECT_EQ(spider.AttackTarget(), &player);
  // An offset of -5 leaves 10 of the full sky light of 15, bright enough for the spider to drop a
  // target it already has. A blow from the player overrides that in the same light.
  LightComputer::SetSkyLightOffset(-5);
  Tick(4);
  EXPECT_EQ(spider.AttackTarget(), nullptr);
  Tap(spider);
  Tick(4);
  EXPECT_EQ(spider.AttackTarget(), &player);
}

TEST_F(Night, ALeapGoesAtTheTargetOrStraightUp) {
  Mob& spider = SpawnDull("Spider", {0, kGround, 3});
  Tick(2);
  spider.SetAttackTarget(&player);
  for (const Vector3 feet : {Vector3(0, kGround, 0), Vector3(0, kGround + 3, 3)}) {
    player.SetPosition(feet);
    spider.Motion = Vector3(0);
    // ShouldExecute may refuse, so it is asked until it agrees. A task that always refused would
    // hang the test here.
    EntityAiLeapAtTarget leap(spider, 0.4f);
    while (!leap.ShouldExecute()) continue;
    leap.StartExecuting();
    // In the second case the player is straight above, so the level distance is 0. Dividing by it
    // would give NaN instead of the 0 expected here.
    EXPECT_EQ(spider.Motion, Vector3(0, 0.4f, feet.z == 0 ? -0.4f : 0));
  }
}

TEST_F(Night, AZombieBreaksAClosedDoorInTwelveSecondsAndAWitchDoesNot) {
  Fill({-9, 64, 3}, {9, 66, 3}, STONE_ID);
  // Both halves carry the same edge, and the upper one has 8 added: 1 below, 9 above.
  Put({0, 64, 3}, CLOSED_WOOD_DOOR_ID, 1);
  Put({0, 65, 3}, CLOSED_WOOD_DOOR_ID, 1 | 8);
  Heal({-0.1f, kGround, -2});
  const auto isBroken = [&] { return map().GetBlockData(0, 64, 3).IsAir() && map().GetBlockData(0, 65, 3).IsAir(); };
  Mob& witch = Spawn("Witch", {-0.1f, kGround, 5});
  // The witch goes first, while the door is whole, and gets as many ticks as the zombie after her.
  EXPECT_EQ(Within(400, isBroken), -1);
  witch.Dispose();
  Spawn("Zombie", {-0.1f, kGround, 5});
  // Twelve seconds are 240 ticks; the rest is for the walk to the door and the start of the work.
  EXPECT_NEAR(Within(400, isBroken), 280, 40);
}

TEST_F(Night, AZombieFindsADoorFromBothSidesWhereverItLeansOnIt) {
  Fill({-9, 64, 3}, {9, 66, 3}, STONE_ID);
  for (int edge : {0, 2}) {
    for (float side : {-1.0f, 1.0f}) {
      for (float x : {-0.15f, 0.15f}) {
        // A new door for each run, since the zombie of the run before has broken the last one.
        Put({0, 64, 3}, CLOSED_WOOD_DOOR_ID, edge);
        Put({0, 65, 3}, CLOSED_WOOD_DOOR_ID, edge | 8);
        // The wall at z 3 is kept between the two: for side 1 the player is at -1 and the zombie
        // at 5, for side -1 they are at 7 and 1.
        Heal({x, kGround, 3 - 4 * side});
        Mob& zombie = Spawn("Zombie", {x, kGround, 3 + 2 * side});
        zombie.SetRotation({0, side > 0 ? 180 : 0, 0});
        // More than 240 ticks rules out both a door that went too soon and the -1 of one that
        // held.
        EXPECT_GT(Within(400, [&] { return map().GetBlockData(0, 64, 3).IsAir(); }), 240)
            << "edge " << edge << " side " << side << " x " << x;
        zombie.Dispose();
      }
    }
  }
}

TEST_F(Night, ByDayASkeletonMakesForTheShade) {
  clock.Init(3000);
  LightComputer::SetSkyLightOffset(0);
  // About 48 blocks from the skeleton, far beyond the sight of monsters, so that no target draws
  // it away from the shade.
  Heal({15, kGround, -15});
  Fill({10, 67, 10}, {20, 67, 20}, STONE_ID);
  // Scene x runs against map x, so -15 is map x 15, in line with the roof and three blocks outside
  // its edge at z 20.
  Mob& skeleton = Spawn("Skeleton", {-15, kGround, 23});
  EXPECT_GT(Within(300, [&] { return !map().CanBlockSeeTheSky(skeleton.Position3i()); }), 0);
  EXPECT_LT(skeleton.Health(), 20);
}

TEST_F(Night, ACreeperExplodesTwoSecondsAfterItWasLitAndLeavesNothing) {
  // A handle can still be asked once the mob is gone, where a plain reference would dangle. The
  // dead creeper stays for more than 30 ticks before the handle turns empty.
  const Handle<Mob> creeper = Spawn("Creeper", {1, kGround, 1});
  EXPECT_NEAR(Within(60, [&] { return creeper->IsDead(); }), 41, 2);
  EXPECT_TRUE(IsHurt());
  EXPECT_GT(Within(45, [&] { return !creeper; }), 30);
  // Cobble comes from the stone that was blown up; any other item would be a drop of the creeper.
  // An empty list passes too.
  for (const auto& [item, count] : Lying()) EXPECT_EQ(item, COBBLE_ID);
}

TEST_F(Night, HeadsFollowThePlayerNoFurtherThanANeckGoes) {
  Mob& pig = Spawn("Pig", {0, kGround, 0});
  // The direction is meant in the frame of the body, hence the turn by the rotation of the parent.
  // Sixty frames give the head time to come to rest.
  const auto yawTowards = [&](Vector3 way) {
    pig.HeadTurner().LookAt(pig.Head->Position() + pig.Head->Parent()->Rotation() * way);
    for (int i = 0; i < 60; ++i) pig.HeadTurner().OnFrame();
    return ToEuler(pig.Head->LocalRotation()).y;
  };
  Frame();
  EXPECT_NEAR(yawTowards({1, 0, 1}), 45, 0.1f);
  // This direction is yaw 225, or -135. The neck stops at -70, which reads as 290.
  EXPECT_NEAR(yawTowards({-1, 0, -1}), 290, 0.1f);

  // By itself, for a player who keeps ahead and to its right.
  EXPECT_GT(Within(2000,
                   [&] {
                     Heal(pig.Position() + pig.Facing() * Vector3(3, 0, 3));
                     const float yaw = ToEuler(pig.Head->LocalRotation()).y;
                     return yaw > 30 && yaw < 71;
                   }),
            0);
}

// ---- Slimes ----

TEST_F(Night, SlimesSplitDownToTheSmallestWhichCannotHurt) {
  // Cells are centred on whole numbers, so the face of this wall is at z 5.5. The big slime, two
  // blocks wide around 4.5, just touches it, and the small ones must not appear inside it.
  Fill({-9, 64, 6}, {9, 66, 6}, STONE_ID);
  auto& big = Spawn<Slime>("Slime", {0, kGround, 4.5f});
  big.SetSlimeSize(4);
  EXPECT_EQ(big.BoundingBox.Center(), Vector3(0, kGround + 1, 4.5f));
  big.DamageEntity(16, nullptr);
  for (int size : {2, 1}) {
    const std::vector<Slime*> slimes = Every<Slime>("Slime");
    EXPECT_GE(slimes.size(), 2u);
    for (Slime* slime : slimes) {
      EXPECT_EQ(slime->Size(), size);
      EXPECT_LE(slime->BoundingBox.MaxZ, 5.5f);
      // The first must not be left at the origin, and the others must not share the place of the
      // first.
      EXPECT_NE(slime->Position(), slimes.front() == slime ? Vector3(0) : slimes.front()->Position());
      if (size == 1) slime->AttackEntityAsMob(player);
    }
    // Only the smallest are told to strike, and 25 ticks outlast the delay of a blow.
    Tick(size == 1 ? 25 : 0);
    for (Slime* slime : slimes) slime->DamageEntity(16, nullptr);
  }
  EXPECT_THAT(Every("Slime"), IsEmpty());
  EXPECT_FALSE(IsHurt());
}

TEST_F(Night, ABigSlimeKeepsItsHealthWhenItIsLoaded) {
  auto* slime = &Spawn<Slime>("Slime");
  slime->SetSlimeSize(4);
  slime->SetHealth(13);
  // Ten rounds let a small loss or gain on each load add up. Each load gives a new object, so the
  // pointer has to follow.
  for (int i = 0; i < 10; ++i) slime = &Reload(*slime);
  EXPECT_EQ(slime->Health(), 13);
  EXPECT_EQ(slime->BoundingBox, AABB(-1, kGround, 3, 1, kGround + 2, 5));
}

// ---- Pumpkin heads ----

TEST_F(Night, AThrownHeadHurtsWhileItsThrowerExists) {
  for (bool isGone : {false, true}) {
    Heal();
    Mob& thrower = Spawn("PumpkinHead", {0, kGround, 12});
    ASSERT_GT(Within(120, [&] { return !Every<SceneEntity>("PumpkinHeadHead").empty(); }), 50);
    // The thrower is dead in both runs. In the first its body still exists and the head takes 3
    // health; in the second it is disposed of, and the head vanishes without harm.
    thrower.DamageEntity(20, nullptr);
    if (isGone) thrower.Dispose();
    EXPECT_GT(Within(20, [&] { return Every<SceneEntity>("PumpkinHeadHead").empty(); }), 0);
    EXPECT_EQ(player.Health(), isGone ? 20 : 17);
  }
}

TEST_F(Night, NoHeadIsThrownAtWhoIsGone) {
  // The cast to a reference throws if the mob cannot attack from afar, so the test cannot go on
  // with a wrong one.
  auto& thrower = dynamic_cast<IRangedAttackMob&>(SpawnDull("PumpkinHead"));
  Mob& cow = SpawnDull("Cow", {9, kGround, 9});
  thrower.AttackEntityWithRangedAttack(cow);
  cow.Dispose();
  EXPECT_EQ(Within(60, [&] { return !Every<SceneEntity>("PumpkinHeadHead").empty(); }), -1);
  // A zombie throws nothing, so the task refuses it on construction and not at its first shot.
  EXPECT_THROW(EntityAiArrowAttack(Spawn("Zombie"), 1, 20, 60, 15), ArgumentError);
}

}  // namespace
