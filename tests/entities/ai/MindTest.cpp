// How mobs decide, and how they get there.
#include <functional>

#include "entities/ai/EntityAITasks.h"
#include "entities/ai/RandomPositionGenerator.h"
#include "entities/mobs/Mob.h"
#include "support/Meadow.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// ---- Tasks ----

class TestTask : public EntityAIBase {
 public:
  TestTask(std::string name, int bits, std::string& log) : EntityAIBase(bits), _name(std::move(name)), _log(log) {}
  bool ShouldExecute() override { return ++asked, wants; }
  bool ContinueExecuting() override { return wants; }
  void StartExecuting() override { _log += _name + "+ "; }
  void UpdateTask() override { _log += _name + " "; }
  void ResetTask() override { _log += _name + "- "; }

  bool wants = true;
  int asked = 0;

 private:
  std::string _name;
  std::string& _log;
};

struct Decisions : testing::Test {
  TestTask& Add(int priority, const std::string& name, int bits) {
    return static_cast<TestTask&>(tasks.AddTask(priority, std::make_unique<TestTask>(name, bits, log)));
  }
  std::string Tick(int count = 1) {
    log.clear();
    while (count-- > 0) tasks.OnUpdateTasks();
    return log;
  }

  EntityAITasks tasks;
  std::string log;
};

TEST_F(Decisions, MoreImportantTasksPushOthersAside) {
  TestTask& flee = Add(1, "flee", 1);
  TestTask& look = Add(2, "look", 2);
  TestTask& walk = Add(3, "walk", 3);
  flee.wants = look.wants = false;
  EXPECT_EQ(Tick(), "walk+ walk ");
  flee.wants = look.wants = true;
  EXPECT_EQ(Tick(2), "walk walk ");  // nobody begins on these ticks
  EXPECT_EQ(Tick(), "walk- flee+ look+ flee look ");

  const int asked = walk.asked;
  Tick(3);
  EXPECT_EQ(walk.asked, asked);  // it could not run anyway
  flee.wants = false;
  EXPECT_EQ(Tick(), "flee- look ");
}

TEST_F(Decisions, EquallyImportantOnesKeepEachOtherOut) {
  TestTask& first = Add(1, "first", 1);
  Add(1, "second", 1);
  Add(9, "free", 0);
  EXPECT_EQ(Tick(), "first+ free+ first free ");
  first.wants = false;
  EXPECT_EQ(Tick(), "first- free ");
  EXPECT_EQ(Tick(2), "free second+ free second ");
  first.wants = true;
  EXPECT_EQ(Tick(3), "free second free second free second ");
}

TEST_F(Decisions, RemovedTasksAreEnded) {
  TestTask& task = Add(1, "task", 1);
  Tick();
  const TestTask stranger("stranger", 1, log);
  log.clear();
  tasks.RemoveTask(stranger);
  tasks.RemoveTask(task);
  EXPECT_EQ(log, "task- ");
  EXPECT_EQ(Tick(3), "");
}

// ---- Ways ----

struct Rover : Mob {
  static void AddBody(SceneObject& object) { Walker::AddBody(object); }
  static constexpr EntityType kType{"Rover", &EntityType::Mob};
  static inline const MobKind kKind{.type = &kType, .health = 5};
  Rover() : Mob(kKind) {}
  float GetBlockPathWeight(Vector3i cell) const override { return weight ? weight(cell) : 0; }
  std::function<float(Vector3i)> weight;
};

TEST(PathNavigate, WalksToItsGoalAndStops) {
  Meadow meadow;
  Rover& rover = meadow.Add<Rover>({0, kGround, 0});
  EXPECT_FALSE(rover.PathNavigate().TryMoveToXYZ({8, 64, -6}, 0.5f));  // in the air
  meadow.Tick(2);
  ASSERT_TRUE(rover.PathNavigate().TryMoveToXYZ({8, 64, -6}, 0.5f));
  for (int tick = 0; tick < 200 && !rover.PathNavigate().NoPath(); ++tick) meadow.Tick();
  EXPECT_TRUE(rover.PathNavigate().NoPath());
  EXPECT_NEAR(glm::distance(rover.Position(), {8.8f, kGround, -5.2f}), 0, 1.5f);
  const Vector3 there = rover.Position();
  meadow.Tick(40);
  EXPECT_NEAR(glm::distance(rover.Position(), there), 0, 0.5f);
}

TEST(PathNavigate, GivesUpBehindAWall) {
  Meadow meadow;
  for (int x = -9; x <= 9; ++x)
    for (int y = 64; y < 67; ++y) meadow.Put({x, y, 2}, BlockSet::STONE_ID);
  Rover& rover = meadow.Add<Rover>({0, kGround, 0});
  meadow.Tick(2);
  ASSERT_TRUE(rover.PathNavigate().TryMoveToXYZ({0, 64, 9}, 0.5f));
  meadow.Tick(90);
  EXPECT_FALSE(rover.PathNavigate().NoPath());
  meadow.Tick(120);
  EXPECT_TRUE(rover.PathNavigate().NoPath());
}

TEST(PathNavigate, GoesOnWithTheSamePath) {
  Meadow meadow;
  Rover& rover = meadow.Add<Rover>({0, kGround, 0});
  meadow.Tick(2);
  rover.PathNavigate().TryMoveToXYZ({0, 63, 0}, 0.5f);
  meadow.Tick(2);
  rover.PathNavigate().TryMoveToXYZ({9, 64, 9}, 0.5f);
  EXPECT_FALSE(rover.PathNavigate().NoPath());
  rover.PathNavigate().ClearPathEntity();
  EXPECT_TRUE(rover.PathNavigate().NoPath());
}

TEST(PathNavigate, NeverLeavesTheShadeWhenItAvoidsTheSun) {
  Meadow meadow;
  for (int x = -3; x <= 3; ++x)
    for (int z = -3; z <= 3; ++z) meadow.Put({x, 68, z}, BlockSet::STONE_ID);
  Rover& rover = meadow.Add<Rover>({0, kGround, 0});
  rover.PathNavigate().IsAvoidSun = true;
  meadow.Tick(2);
  EXPECT_TRUE(rover.PathNavigate().TryMoveToXYZ({9, 64, 9}, 0.5f));
  EXPECT_TRUE(rover.PathNavigate().NoPath());
  EXPECT_TRUE(rover.PathNavigate().TryMoveToXYZ({2, 64, 2}, 0.5f));
  EXPECT_FALSE(rover.PathNavigate().NoPath());
}

TEST(RandomPositionGenerator, TakesWhatTheMobLikesBestOnTheRightSide) {
  Meadow meadow;
  Rover& rover = meadow.Add<Rover>({0.4f, kGround, 0.7f});
  std::vector<Vector3i> seen;
  rover.weight = [&](Vector3i cell) {
    seen.push_back(cell);
    return static_cast<float>(cell.z);
  };
  for (int i = 0; i < 20; ++i) {
    seen.clear();
    const auto target = RandomPositionGenerator::FindRandomTargetBlockAwayFrom(rover, 9, 4, {5, kGround, 0.7f});
    if (!target) continue;
    EXPECT_LE(target->x, 0);
    EXPECT_EQ(*target, glm::floor(*target));
    for (Vector3i cell : seen) EXPECT_LE(cell.z, static_cast<int>(target->z));
  }
  EXPECT_TRUE(RandomPositionGenerator::FindRandomTarget(rover, 10, 7));
}

TEST(EntitySenses, SeesAroundBlocksOnlyOnceATick) {
  Meadow meadow;
  Rover& rover = meadow.Add<Rover>({0, kGround, 0});
  Walker& target = meadow.Add<Walker>({0, kGround, 5});
  EXPECT_TRUE(rover.Senses().CanSee(target));
  for (int y = 64; y < 67; ++y) meadow.Put({0, y, 2}, BlockSet::STONE_ID);
  EXPECT_TRUE(rover.Senses().CanSee(target));
  rover.Senses().ClearSensingCache();
  EXPECT_FALSE(rover.Senses().CanSee(target));
}

TEST(Mob, ThinksOnlyOutsideRooms) {
  Meadow meadow;
  Globals::IsMultiplayerMode = true;
  Rover& rover = meadow.Add<Rover>({0, kGround + 1, 0});
  meadow.Tick(20);
  EXPECT_NEAR(rover.NextPosition().y, kGround, 0.001f);  // but falls
  rover.PathNavigate().TryMoveToXYZ({9, 64, 9}, 0.5f);
  meadow.Tick(20);
  EXPECT_NEAR(rover.NextPosition().x, 0, 0.001f);
  Globals::IsMultiplayerMode = false;
  meadow.Tick(40);
  EXPECT_GT(rover.NextPosition().x, 1);
}

}  // namespace
