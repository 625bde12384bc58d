#include <gtest/gtest.h>

#include "engine/Random.h"
#include "support/Playground.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using namespace BlockSet;

TEST(Tools, HarvestWhatTheirMaterialMasters) {
  struct Case {
    uint8_t tool, block;
    bool harvests;
    float strength;
  };
  for (const Case& c : std::vector<Case>{{WOOD_PICK_ID, IRON_ORE_ID, false, 2},
                                         {STONE_PICK_ID, IRON_ORE_ID, true, 4},
                                         {STONE_PICK_ID, GOLD_ORE_ID, false, 4},
                                         {IRON_PICK_ID, OBSIDIAN_ID, false, 6},
                                         {DIAMOND_PICK_ID, OBSIDIAN_ID, true, 8},
                                         {GOLD_PICK_ID, STONE_ID, true, 12},
                                         {WOOD_PICK_ID, ICE_ID, false, 2},
                                         {WOOD_PICK_ID, DIRT_ID, false, 1},
                                         {IRON_AXE_ID, WOODEN_PLANKS_ID, false, 6},
                                         {IRON_AXE_ID, SLAB_ID, false, 6},
                                         {IRON_SHOVEL_ID, DIRT_ID, true, 6},
                                         {IRON_SHOVEL_ID, SnowBlockId, true, 6},
                                         {IRON_SHOVEL_ID, FARMLAND_ID, true, 1},
                                         {IRON_SWORD_ID, STONE_ID, false, 1.5f},
                                         {COBBLE_ID, STONE_ID, false, 1}}) {
    ItemStack stack(c.tool);
    EXPECT_EQ(stack.CanHarvestBlock(BlockSet::Get(c.block)), c.harvests) << +c.tool << " " << +c.block;
    EXPECT_EQ(stack.GetStrVsBlock(BlockSet::Get(c.block)), c.strength) << +c.tool << " " << +c.block;
  }
}

TEST(Tools, WearByKind) {
  Playground ground;  // a survival game
  struct Case {
    uint8_t tool;
    int damage, digWear, hitWear;
  };
  for (const Case& c : std::vector<Case>{
           {DIAMOND_SWORD_ID, 7, 2, 1}, {STONE_AXE_ID, 4, 1, 2}, {WoodHoe, 1, 0, 2}, {SHEARS_ID, 1, 1, 2}}) {
    ItemStack stack(ItemSet::Get(c.tool));
    int full = stack.ItemDurability();
    EXPECT_EQ(stack.GetDamageVsEntity(), c.damage);
    stack.OnBlockDestroyed(STONE_ID);
    EXPECT_EQ(stack.ItemDurability(), full - c.digWear);
    stack.OnBlockDestroyed(LAVA_ID);  // hardness 0
    EXPECT_EQ(stack.ItemDurability(), full - c.digWear);
    stack.OnEntityHit();
    EXPECT_EQ(stack.ItemDurability(), full - c.digWear - c.hitWear);
  }
}

TEST(Tools, HoesTillFromAbove) {
  struct Case {
    int soil;
    CardinalDirections side;
    std::string becomes;
  };
  using enum CardinalDirections;
  for (const Case& c : std::vector<Case>{
           {DIRT_ID, Top, "60:1"}, {DIRT_WITH_GRASS_ID, Top, "60:1"}, {DIRT_ID, East, "3:0"}, {STONE_ID, Top, "1:0"}}) {
    Playground ground;
    ground.Put({3, 70, 5}, c.soil);
    ItemStack& hoe = ground.player.Hold(IronHoe, 1);
    ground.Use({3, 70, 5}, c.side);
    EXPECT_EQ(ground.At({3, 70, 5}), c.becomes);
    EXPECT_EQ(hoe.ItemDurability(), c.becomes == "60:1" ? 249 : 250);
  }
}

TEST(Food, FillsAndMayPoison) {
  Playground ground;
  TestPlayer& player = ground.player;
  player.food = 18;
  player.Hold(Apple).OnFoodEaten(player);
  EXPECT_EQ(player.food, 20);
  EXPECT_EQ(player.saturation, 19.2f);
  EXPECT_EQ(player.inventory.CurrentItem()->StackSize(), 9);
  EXPECT_TRUE(player.effects.empty());

  Random::SetSeed(1);
  player.Hold(ROTTEN_FLESH_ID, 64);
  for (int i = 0; i < 50; ++i) player.inventory.CurrentItem()->OnFoodEaten(player);
  EXPECT_NEAR(static_cast<double>(player.effects.size()), 40, 8);
  EXPECT_EQ(player.effects[0].duration, 600);
}

// With two equal buckets, the one in the hand is exchanged, in the slot and in the hot bar.
TEST(Buckets, AreExchangedWhereTheyAre) {
  Playground ground;
  TestInventory& inventory = ground.player.inventory;
  auto hold = [&](uint8_t id) {
    inventory.slots[0] = std::make_shared<ItemStack>(id);
    inventory.slots[2] = inventory.hotBar[0] = std::make_shared<ItemStack>(id);
  };
  hold(BucketMilk);
  ground.player.effects.push_back({Potion::Poison, 100, 0});
  inventory.CurrentItem()->OnFoodEaten(ground.player);
  EXPECT_TRUE(ground.player.effects.empty());
  EXPECT_EQ(inventory.slots[0]->ItemId(), BucketMilk);
  EXPECT_EQ(inventory.slots[2]->ItemId(), BucketEmpty);
  EXPECT_EQ(inventory.slots[2], inventory.hotBar[0]);

  Dummy cow, pig;
  cow.wanted = BucketEmpty;
  hold(BucketEmpty);
  EXPECT_FALSE(inventory.CurrentItem()->OnItemUse(pig, ground.player));
  EXPECT_TRUE(inventory.CurrentItem()->OnItemUse(cow, ground.player));
  EXPECT_EQ(inventory.slots[0]->ItemId(), BucketEmpty);
  EXPECT_EQ(inventory.slots[2]->ItemId(), BucketMilk);
  EXPECT_EQ(inventory.slots[2], inventory.hotBar[0]);
}

TEST(Potions, ActByTheirTime) {
  struct Patient : PotionTarget {
    int Health() const override { return health; }
    bool DamageEntity(int damage, Entity*) override { return health -= damage, true; }
    void AddFoodExhaustion(float more) override { exhaustion += more; }
    int health = 20;
    float exhaustion = 0;
  };
  struct Case {
    PotionEffect effect;
    int healthBefore, healthAfter;
    float exhaustion;
    int ticks;
  };
  for (const Case& c : std::vector<Case>{{{Potion::Poison, 100, 0}, 20, 16, 0, 100},
                                         {{Potion::Poison, 100, 4}, 20, 1, 0, 100},
                                         {{Potion::Poison, 100, 0}, 1, 1, 0, 100},
                                         {{Potion::Hunger, 600, 1}, 20, 20, 30, 600},
                                         {{Potion::Hunger, 0, 0}, 20, 20, 0, 1},
                                         {{200, 100, 0}, 20, 20, 0, 1}}) {  // from a damaged file
    Patient patient;
    patient.health = c.healthBefore;
    PotionEffect effect = c.effect;
    int ticks = 1;
    while (effect.OnUpdate(patient)) ++ticks;
    EXPECT_EQ(patient.health, c.healthAfter);
    EXPECT_NEAR(patient.exhaustion, c.exhaustion, 0.01);
    EXPECT_EQ(ticks, c.ticks);
  }
}

TEST(Potions, CombineToTheStronger) {
  for (auto [other, duration] : std::vector<std::pair<PotionEffect, int>>{
           {{Potion::Poison, 100, 0}, 100}, {{Potion::Poison, 20, 0}, 40}, {{Potion::Poison, 20, 1}, 20}}) {
    PotionEffect effect{Potion::Poison, 40, 0};
    effect.Combine(other);
    EXPECT_EQ(effect.duration, duration);
  }
}
