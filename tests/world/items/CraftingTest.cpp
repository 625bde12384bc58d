#include "world/items/CraftingFactory.h"

#include <gtest/gtest.h>

#include "support/Playground.h"
#include "world/items/FurnaceFactory.h"

using namespace BlockSet;

namespace {

const Recipe& RecipeOf(uint8_t id) {
  auto recipes = CraftingFactory::AllRecipes();
  return **std::find_if(recipes.begin(), recipes.end(), [&](const Recipe* recipe) { return recipe->result.id == id; });
}

}  // namespace

TEST(Crafting, OffersByHandWhatNeedsNoWorkbench) {
  std::vector<const Recipe*> byHand = CraftingFactory::AllRecipes();
  std::erase_if(byHand, [](const Recipe* recipe) { return recipe->isWorkBenchNeeded; });
  EXPECT_EQ(CraftingFactory::SimpleRecipes(), byHand);
  EXPECT_FALSE(RecipeOf(WOODEN_PLANKS_ID).isWorkBenchNeeded || RecipeOf(WORK_BENCH_ID).isWorkBenchNeeded);
}

TEST(Crafting, MakesAndTakesOnlyWhatExists) {
  for (const Recipe* recipe : CraftingFactory::AllRecipes()) {
    ItemStack result = recipe->CraftingResult();
    EXPECT_NE(result.GetItem(), nullptr) << +recipe->result.id;
    EXPECT_EQ(result.ItemDurability(), result.MaxDurability());
    for (Portion part : recipe->Components()) EXPECT_NE(ItemSet::Find(part.id), nullptr) << +part.id;
  }
}

TEST(Crafting, TakesTheIngredientsFromAllStacks) {
  Playground ground;
  TestInventory& inventory = ground.player.inventory;
  const Recipe& sticks = RecipeOf(STICK_ID);
  inventory.slots[1] = std::make_shared<ItemStack>(WOODEN_PLANKS_ID, uint8_t{1});
  CraftingFactory::DoCraft(sticks, inventory);
  EXPECT_EQ(inventory.GetItemCount(STICK_ID, 0), 0);

  inventory.slots[3] = std::make_shared<ItemStack>(WOODEN_PLANKS_ID, uint8_t{2});
  CraftingFactory::DoCraft(sticks, inventory);
  EXPECT_EQ(inventory.GetItemCount(STICK_ID, 0), 4);
  EXPECT_EQ(inventory.slots[1], nullptr);
  EXPECT_EQ(inventory.GetItemCount(WOODEN_PLANKS_ID, 0), 1);

  // Without room for the result nothing is taken.
  for (SharedStack& slot : inventory.slots) slot = std::make_shared<ItemStack>(WOODEN_PLANKS_ID, uint8_t{2});
  EXPECT_EQ(CraftingFactory::DoCraft(sticks, inventory).StackSize(), 0);
  EXPECT_EQ(inventory.GetItemCount(WOODEN_PLANKS_ID, 0), 12);
}

TEST(Crafting, TellsWhatIsMissing) {
  TestInventory inventory;
  inventory.slots[0] = std::make_shared<ItemStack>(Carrot);
  std::vector<ItemStack> missing = RecipeOf(RabbitStew).GetShortageRsources(inventory);
  ASSERT_EQ(missing.size(), 2u);
  EXPECT_EQ(missing[0].ItemId(), CookedRabbit);
  EXPECT_EQ(missing[1].ItemId(), CookedPotato);
}

TEST(Smelting, KnowsSourcesAndFuels) {
  struct Case {
    uint8_t id;
    int smelted, burnTime;
  };
  constexpr int none = FurnaceFactory::kNoItem;
  for (const Case& c : std::vector<Case>{{IRON_ORE_ID, IRON_INGOT_ID, 0},
                                         {WOOD_ID, Coal, 300},
                                         {COAL_ORE_ID, Coal, 0},
                                         {WOODEN_PLANKS_ID, none, 300},
                                         {WOOD_PICK_ID, none, 200},
                                         {STONE_SWORD_ID, none, 0},
                                         {STICK_ID, none, 100},
                                         {Coal, none, 1600},
                                         {Fish, none, 0},
                                         {254, none, 0}}) {
    ItemStack stack(c.id, 10);
    EXPECT_EQ(FurnaceFactory::GetSmeltedId(&stack), c.smelted) << +c.id;
    EXPECT_EQ(FurnaceFactory::GetItemBurnTime(&stack), c.burnTime) << +c.id;
  }
  EXPECT_FALSE(FurnaceFactory::ItemIsSource(nullptr) || FurnaceFactory::ItemIsFuel(nullptr));
  EXPECT_EQ(FurnaceFactory::GetDescriptionRecipe(WOODEN_PLANKS_ID), "");
}
