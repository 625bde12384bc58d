/*
 * Checks the moves of stacks between the bag, a chest, a furnace, the armour slots and crafting,
 * without touching any window. ToolboxCamp supplies the player, the containers and the list of
 * fallen stacks. A test sets up the slots, calls one ItemMoves function and compares what both
 * sides hold afterwards, so that items neither vanish nor double. The returned bool tells whether
 * anything was moved.
 */
#include "hud/ToolboxFixture.h"

using namespace BlockSet;
using Slot = FurnaceTileEntity::Slot;

namespace {

class ItemMovesTest : public testing::Test, protected ToolboxCamp {};

// A share is rounded up, so 0.34 of 3, which is 1.02, gives 2. A short press gives a single item:
// 0.14 of 64 would be nearly 9 but still counts as 1.
TEST_F(ItemMovesTest, ALongerPressMovesMore) {
  for (auto [size, progress, amount] : std::vector<std::tuple<int, float, int>>{
           {64, 0, 1}, {64, 0.14f, 1}, {64, 0.5f, 32}, {64, 1, 64}, {3, 0.34f, 2}, {1, 0.9f, 1}}) {
    EXPECT_EQ(ItemMoves::AmountOf(*New(STONE_ID, size), progress), amount) << size << " " << progress;
  }
}

TEST_F(ItemMovesTest, AChestTakesWhatFits) {
  // With 64 dirt in the other slots, slot 9 is the one place for stone. It has room for 24 of the
  // 40, which leaves 16 in the bag.
  for (SharedStack& slot : chest->Contents()) slot = New(DIRT_ID, 64);
  chest->SetItem(9, New(STONE_ID, 40));
  const SharedStack stone = Give(STONE_ID, 40);
  // Cleared here because filling the chest may have set it already; the move itself has to mark
  // the chunk.
  chest->OwnerChunk()->WasChanged = false;
  EXPECT_TRUE(ItemMoves::IntoChest(Bag(), stone, 40, *chest));
  EXPECT_EQ(Count(STONE_ID), 16);
  EXPECT_EQ(chest->GetItem(9)->StackSize(), 64);
  EXPECT_TRUE(chest->OwnerChunk()->WasChanged);
  EXPECT_FALSE(ItemMoves::IntoChest(Bag(), stone, 1, *chest));

  FillTheBag();
  EXPECT_TRUE(ItemMoves::OutOfChest(*chest, chest->GetItem(9), 64, Bag()));
  // The bag has no empty slot, so its 16 stones can grow by 48 and the chest keeps 16 of its 64.
  EXPECT_EQ(Count(STONE_ID), 64);
  EXPECT_EQ(chest->GetItem(9)->StackSize(), 16);
}

TEST_F(ItemMovesTest, NothingMovesFromWhereItIsNotOrIntoWhatIsGone) {
  EXPECT_FALSE(ItemMoves::IntoChest(Bag(), New(STONE_ID), 1, *chest));
  EXPECT_FALSE(ItemMoves::OutOfChest(*chest, New(STONE_ID), 1, Bag()));
  EXPECT_FALSE(ItemMoves::PutOn(Bag(), New(IronHelmet)));

  const SharedStack coal = Give(Coal, 5);
  chest->SetItem(0, New(Coal));
  furnace->SetItem(Slot::Fuel, New(Coal));
  // Takes both out of their chunk while the fixture still holds the objects, as when a block is
  // broken with its window open.
  Destroy(*chest);
  Destroy(*furnace);
  EXPECT_FALSE(ItemMoves::IntoChest(Bag(), coal, 2, *chest));
  EXPECT_FALSE(ItemMoves::OutOfChest(*chest, chest->GetItem(0), 1, Bag()));
  EXPECT_FALSE(ItemMoves::IntoFurnace(Bag(), coal, 1, *furnace, Slot::Fuel));
  EXPECT_FALSE(ItemMoves::OutOfFurnace(*furnace, Slot::Fuel, Bag()));
  EXPECT_EQ(Count(Coal), 5);
}

// Fuel merges up to 64, so 10 coal onto 60 leaves 6 in the bag, and a different item is refused. A
// different source is exchanged, but not while the furnace burns.
TEST_F(ItemMovesTest, AFurnaceMergesOnlyWhatIsEqualAndKeepsItsFuel) {
  furnace->SetItem(Slot::Fuel, New(Coal, 60));
  EXPECT_TRUE(ItemMoves::IntoFurnace(Bag(), Give(Coal, 10), 10, *furnace, Slot::Fuel));
  EXPECT_EQ(Count(Coal), 6);
  EXPECT_FALSE(ItemMoves::IntoFurnace(Bag(), Give(WOOD_ID, 3), 3, *furnace, Slot::Fuel));

  furnace->SetItem(Slot::Source, std::make_shared<ItemStack>(WOOD_ID, 2, 1));
  furnace->Restore(100, 0);
  // Slot 1 holds the wood given for the refused move above, as the 6 coal still fill slot 0. The
  // replaced source therefore lands in slot 2.
  const SharedStack otherWood = Bag().GetItem(1);
  EXPECT_FALSE(ItemMoves::IntoFurnace(Bag(), otherWood, 1, *furnace, Slot::Source));  // it burns
  furnace->Restore(0, 0);
  EXPECT_TRUE(ItemMoves::IntoFurnace(Bag(), otherWood, 1, *furnace, Slot::Source));
  EXPECT_EQ(furnace->GetItem(Slot::Source)->StackSize(), 1);
  EXPECT_EQ(Bag().GetItem(2)->ItemDurability(), 1);
}

// Moving the whole ore frees slot 0 for the sand. Moving one sand of 7 frees nothing in a full
// bag, so the replaced ore falls.
TEST_F(ItemMovesTest, AReplacedSourceTakesTheFreedSlotOrFalls) {
  furnace->SetItem(Slot::Source, New(SAND_ID, 7));
  const SharedStack ore = Give(IRON_ORE_ID, 2);
  FillTheBag();
  ItemMoves::IntoFurnace(Bag(), ore, 2, *furnace, Slot::Source);
  EXPECT_EQ(Count(SAND_ID), 7);
  EXPECT_TRUE(fallen.empty());

  ItemMoves::IntoFurnace(Bag(), Bag().GetItem(0), 1, *furnace, Slot::Source);
  EXPECT_EQ(Count(SAND_ID), 6);
  ASSERT_EQ(fallen.size(), 1);
  EXPECT_EQ(fallen[0]->ItemId(), IRON_ORE_ID);
  EXPECT_EQ(fallen[0]->StackSize(), 2);
}

// The 60 ingots take 4 of the 10, and 6 stay in the furnace. The boots stay on, as no slot is left
// for them.
TEST_F(ItemMovesTest, AFullInventoryLeavesTheRestWhereItIs) {
  furnace->SetItem(Slot::Result, New(IRON_INGOT_ID, 10));
  Give(IRON_INGOT_ID, 60);
  ItemMoves::PutOn(Bag(), Give(IronBoots));
  FillTheBag();
  EXPECT_TRUE(ItemMoves::OutOfFurnace(*furnace, Slot::Result, Bag()));
  EXPECT_EQ(furnace->GetItem(Slot::Result)->StackSize(), 6);
  EXPECT_FALSE(ItemMoves::TakeOff(Bag(), ArmorType::Boots));
  EXPECT_TRUE(Bag().ArmorContents()[3]);
}

TEST_F(ItemMovesTest, WhatIsCraftedAndFindsNoRoomFalls) {
  const auto all = CraftingFactory::AllRecipes();
  const Recipe& sticks = **std::find_if(all.begin(), all.end(), [](auto* one) { return one->result.id == STICK_ID; });
  Give(STICK_ID, 63);
  // Filling up with the ingredient provides what is crafted from and leaves no empty slot, so just
  // one stick fits, onto the 63.
  FillTheBag(sticks.ingredients[0].id);
  ItemMoves::Craft(sticks, Bag());
  EXPECT_EQ(Count(STICK_ID), 64);
  ASSERT_EQ(fallen.size(), 1);
  EXPECT_EQ(fallen[0]->StackSize(), sticks.result.count - 1);
}

}  // namespace
