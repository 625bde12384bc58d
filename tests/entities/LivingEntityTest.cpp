#include "entities/LivingEntity.h"

#include "engine/Log.h"
#include "support/Meadow.h"
#include "world/LightComputer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST(LivingEntity, TellsItsHealthBeforeItChanges) {
  Meadow meadow;
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  std::vector<std::pair<int, int>> changes;
  Subscription heard =
      walker.HealthsChanged.Subscribe([&](int health) { changes.emplace_back(walker.Health(), health); });
  for (int health : {20, 12, 12, 50, -3}) walker.SetHealth(health);
  EXPECT_THAT(changes, ElementsAre(std::pair(20, 12), std::pair(12, 20), std::pair(20, -3)));
  EXPECT_FALSE(walker.CanBeSaved() || walker.CanBePushed() || walker.CanBeCollidedWith());
}

TEST(LivingEntity, IsHurtByDeepFalls) {
  for (GameType game : {GameType::Survival, GameType::Creative}) {
    Meadow meadow;
    Globals::GameType = game;
    Walker& walker = meadow.Add<Walker>({0, kGround + 10, 0});
    meadow.Tick(60);
    walker.Fall(3);
    walker.Fall(3.2f);
    walker.Fall(4);
    walker.Fall(4.5f);
    EXPECT_EQ(walker.damages, game == GameType::Survival ? std::vector({7, 1, 1, 2}) : std::vector<int>());
  }
}

TEST(LivingEntity, JumpsEveryTenTicksWhileAskedTo) {
  Meadow meadow;
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) meadow.Put({x, 66, z}, BlockSet::STONE_ID);  // so low that it lands at once
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  meadow.Tick(2);
  walker.IsJumping = true;
  int jumps = 0;
  for (int tick = 0; tick < 40; ++tick) {
    const bool wasGrounded = walker.IsGrounded;
    meadow.Tick();
    jumps += wasGrounded && !walker.IsGrounded;
  }
  EXPECT_EQ(jumps, 4);
}

TEST(LivingEntity, SuffersFromTheSunOnceASecond) {
  for (bool isNight : {false, true}) {
    Meadow meadow;
    LightComputer::SetSkyLightOffset(isNight ? -11 : 0);
    Walker& walker = meadow.Add<Walker>({0, kGround, 0});
    walker.isAfraid = true;
    meadow.clock.Init(1000);
    meadow.Tick(100);
    EXPECT_EQ(walker.damages.size(), isNight ? 0 : 5);
    LightComputer::SetSkyLightOffset(0);
  }
}

TEST(LivingEntity, ForgetsWhoHurtItAfterAWhile) {
  Meadow meadow;
  Walker& walker = meadow.Add<Walker>({0, kGround, 0});
  Walker& enemy = meadow.Add<Walker>({5, kGround, 0});
  meadow.Tick(1);
  walker.SetRevengeTarget(&enemy);
  meadow.Tick(100);
  EXPECT_EQ(walker.RevengeTarget(), &enemy);
  meadow.Tick(1);
  EXPECT_EQ(walker.RevengeTarget(), nullptr);
  walker.SetRevengeTarget(&enemy);
  enemy.Dispose();
  EXPECT_EQ(walker.RevengeTarget(), nullptr);
}

TEST(LivingEntity, IsNotMadeWithoutHealth) {
  struct Ghost : Walker {
    int MaxHealth() const override { return 0; }
  };
  std::string logged;
  Subscription log =
      Log::Written.Subscribe([&](Log::Kind, const std::string& text, const std::string&) { logged += text; });
  Meadow meadow;
  SceneObject& object = SceneObject::Create("Ghost");
  Walker::AddBody(object);
  EXPECT_FALSE(object.Add<Ghost>().IsActive());
  EXPECT_NE(logged.find("Incorrect start health! 0"), std::string::npos) << logged;
}

}  // namespace
