#include "player/PlayerEntity.h"

#include <gmock/gmock.h>

#include "player/SurvivalController.h"
#include "support/Camp.h"

using namespace BlockSet;
using testing::ElementsAre;

TEST(PlayerEntity, PaysForWorkWithSaturationThenWithFood) {
  struct Case {
    float exhaustion, saturation;
    int food;  // before
    float saturationAfter;
    int foodAfter;
  };
  for (const Case& c :
       {Case{8.5f, 5, 20, 3, 20}, {4, 0.5f, 20, 0, 20}, {9, 0, 20, 0, 18}, {3.9f, 0, 20, 0, 20}, {40, 0, 3, 0, 0}}) {
    Camp camp;
    camp.Tick(2);  // he stands
    camp.player.SetFoodLevel(c.food);
    camp.player.SetFoodSaturationLevel(c.saturation);
    camp.player.AddFoodExhaustion(c.exhaustion);
    camp.Tick();
    EXPECT_FLOAT_EQ(camp.player.FoodSaturationLevel(), c.saturationAfter) << c.exhaustion;
    EXPECT_EQ(camp.player.FoodLevel(), c.foodAfter) << c.exhaustion;
  }
}

TEST(PlayerEntity, HealsWhenFedAndStarvesToHalfAHeart) {
  struct Case {
    int food, health, ticks, healthAfter;
  };
  for (const Case& c :
       {Case{17, 18, 85, 19}, {17, 18, 165, 20}, {16, 18, 200, 18}, {0, 2, 79, 2}, {0, 2, 85, 1}, {0, 2, 200, 1}}) {
    Camp camp;
    camp.player.SetFoodLevel(c.food);
    camp.player.SetHealth(c.health);
    camp.Tick(c.ticks);
    EXPECT_EQ(camp.player.Health(), c.healthAfter) << c.food << " " << c.ticks;
  }
}

TEST(PlayerEntity, CarriesWhatArmourLeavesOfABlowOverToTheNext) {
  Camp camp;
  for (int piece : {148, 149, 150, 151})  // diamond: 20 points
    camp.Bag().ArmorContents()[static_cast<size_t>(piece - 148)] =
        std::make_shared<ItemStack>(ItemSet::Get(static_cast<uint8_t>(piece)));
  std::vector<int> health;
  for (int blow = 0; blow < 6; ++blow) {
    camp.player.DamageEntity(1, nullptr);
    health.push_back(camp.player.Health());
  }
  EXPECT_THAT(health, ElementsAre(20, 20, 20, 20, 19, 19));
}

TEST(PlayerEntity, IsThrownBackBySomebodyButNotByAFall) {
  Camp camp;
  Walker& enemy = camp.Add<Walker>({-1, kGround, 0});
  int told = 0;
  const Subscription damaged = camp.player.NotifyPlayerDamaged.Subscribe([&] { ++told; });
  camp.player.DamageEntity(1, nullptr);
  EXPECT_EQ(camp.player.Motion, Vector3(0));
  camp.player.DamageEntity(1, &enemy);
  EXPECT_EQ(camp.player.Motion, Vector3(0.4f, 0.3f, 0));
  EXPECT_EQ(camp.player.RevengeTarget(), &enemy);
  EXPECT_EQ(told, 1);
}

TEST(PlayerEntity, TellsOfEffectsAsTheyComeAndGo) {
  Camp camp;
  std::vector<std::string> told;
  Player& player = camp.player;
  const Subscription subscriptions[] = {
      player.NotifyPoisonStateChanged.Subscribe([&](bool on) { told.push_back(on ? "poisoned" : "cured"); }),
      player.NotifyHungerStateChanged.Subscribe([&](bool on) { told.push_back(on ? "hungry" : "sated"); }),
      player.NotifyAddPotionEffect.Subscribe([&](const Potion& potion) { told.push_back(potion.name); }),
      player.NotifyRemovePotionEffect.Subscribe([&] { told.push_back("over"); })};

  player.AddPotionEffect({Potion::Poison, 10, 0});
  player.AddPotionEffect({Potion::Poison, 4, 0});  // joins the other
  player.AddPotionEffect({Potion::Hunger, 3, 0});
  player.AddPotionEffect({77, 3, 0});  // there is no such potion
  EXPECT_EQ(player.ActivePotions().size(), 2u);
  EXPECT_THAT(told, ElementsAre("poisoned", "Potion_Poison", "poisoned", "Potion_Poison", "hungry", "Potion_Hunger"));
  told.clear();
  camp.Tick(15);
  EXPECT_THAT(told, ElementsAre("sated", "cured", "over"));
}

TEST(PlayerEntity, LosesAllAtDeathAndIsProtectedInANewLife) {
  Camp camp;
  auto& survival = SceneObject::Create("Survival").Add<SurvivalController>(camp.player);
  int deaths = 0;
  const Subscription died = survival.PlayerDie.Subscribe([&] { ++deaths; });
  camp.Hold(STONE_ID, 3);
  camp.Hold(DIRT_ID, 3);
  camp.Bag().WearArmor(camp.Hold(144));
  camp.player.AddPotionEffect({Potion::Poison, 1000, 0});

  camp.player.DamageEntity(100, nullptr);
  camp.Tick(2);
  EXPECT_EQ(deaths, 1);
  EXPECT_THAT(camp.In({0, 0}), testing::UnorderedElementsAre("Player", "Item", "Item", "Item"));
  EXPECT_EQ(camp.Bag().GetFirstEmptyStackIndex(), 0);
  EXPECT_EQ(camp.Bag().TotalArmorValue(), 0);
  EXPECT_TRUE(camp.player.ActivePotions().empty());

  // His section comes into view again: that is no new life.
  camp.map().GetChunk({0, 0})->GetChunklet(3).Disable();
  camp.map().GetChunk({0, 0})->GetChunklet(3).Enable();
  camp.Tick(2);
  EXPECT_FALSE(camp.player.Enabled());
  EXPECT_EQ(deaths, 1);

  camp.player.Resurrect();
  camp.player.DamageEntity(5, nullptr);
  EXPECT_EQ(camp.player.Health(), 20);
  camp.Tick(101);
  camp.player.DamageEntity(5, nullptr);
  EXPECT_EQ(camp.player.Health(), 15);
}

TEST(PlayerEntity, IsNeitherHungryNorHurtByFallsInCreativeGames) {
  Camp camp(GameType::Creative, {0, kGround + 40, 0});
  camp.player.AddFoodExhaustion(50);
  camp.Tick(100);
  EXPECT_TRUE(camp.player.IsGrounded);
  EXPECT_EQ(camp.player.Health(), 20);
  EXPECT_EQ(camp.player.FoodLevel(), 20);
}

TEST(PlayerEntity, PicksUpWhatHeTouches) {
  Camp camp;
  Entity::Drop(ItemStack(STONE_ID, 5), {0.8f, kGround, 0}, false);
  Entity::Drop(ItemStack(DIRT_ID, 5), {4, kGround, 0}, false);
  camp.Tick(20);
  EXPECT_EQ(camp.Bag().GetItemCount(STONE_ID, 0), 5);
  EXPECT_EQ(camp.Bag().GetItemCount(DIRT_ID, 0), 0);
}
