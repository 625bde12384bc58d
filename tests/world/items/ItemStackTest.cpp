#include "world/items/ItemStack.h"

#include <gtest/gtest.h>

#include "core/settings/Globals.h"
#include "world/Block.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using namespace BlockSet;

namespace {

class ItemStacks : public testing::Test {
 protected:
  ItemStacks() { ItemStack::CanChange = true; }
  ~ItemStacks() override { ItemStack::CanChange = false; }
};

}  // namespace

TEST_F(ItemStacks, KeepTheirLimits) {
  ItemStack cobble(COBBLE_ID, 60);
  EXPECT_EQ(cobble.IncreaseItemCount(10), 4);
  EXPECT_EQ(cobble.StackSize(), 64);
  EXPECT_EQ(cobble.SplitStack(24)->StackSize(), 24);
  EXPECT_EQ(cobble.StackSize(), 40);

  struct Case {
    uint8_t id, count, taken, left;
  };
  for (auto [id, count, taken, left] :
       {Case{COBBLE_ID, 0, 1, 0}, Case{WOOD_PICK_ID, 3, 1, 0}, Case{COBBLE_ID, 5, 2, 3}}) {
    ItemStack stack(id, count);
    stack.DecreaseItemCount(taken);
    EXPECT_EQ(stack.StackSize(), left);
  }
}

TEST_F(ItemStacks, WearOut) {
  ItemStack pickaxe(ItemSet::Get(WOOD_PICK_ID));
  EXPECT_EQ(pickaxe.ItemDurability(), 59);
  EXPECT_TRUE(pickaxe.IsStackable() == false && !pickaxe.IsItemDamaged());

  std::vector<int> seen;
  bool wasUsedUp = false;
  auto wearing = pickaxe.ItemDamaged.Subscribe([&] {
    seen.push_back(pickaxe.ItemDurability());
    wasUsedUp = pickaxe.NeedToRemove();
  });
  pickaxe.DamageItem(58);
  EXPECT_FALSE(wasUsedUp);
  pickaxe.DamageItem(2);
  EXPECT_EQ(seen, (std::vector<int>{1, -1}));
  EXPECT_TRUE(wasUsedUp);  // at once, although the wear went past the end
  EXPECT_EQ(pickaxe.ItemDurability(), 0);

  ItemStack slab(SLAB_ID, 1, 0);
  slab.DamageItem(1);
  EXPECT_FALSE(slab.NeedToRemove());
  EXPECT_EQ(slab.ItemDurability(), 0);
}

// The one who listens clears the slot, which was the last to hold the stack.
TEST_F(ItemStacks, MayGoWhileTheyWearOut) {
  SharedStack slot = std::make_shared<ItemStack>(WOOD_AXE_ID, uint8_t{1}, int16_t{1});
  auto wearing = slot->ItemDamaged.Subscribe([&] { slot = nullptr; });
  slot->DamageItem(2);
  EXPECT_EQ(slot, nullptr);
}

TEST_F(ItemStacks, StayAsTheyAreInCreativeGames) {
  ItemStack::CanChange = false;
  ItemStack pickaxe(WOOD_PICK_ID, 1, 0);
  pickaxe.DecreaseItemCount(1);
  pickaxe.DecreaseItemDurability(1);
  EXPECT_EQ(pickaxe.StackSize(), 1);
  EXPECT_FALSE(pickaxe.NeedToRemove());
}

// From a damaged file, or the sign in a room.
TEST_F(ItemStacks, AnswerNeutrallyWithoutAnItem) {
  Globals::IsMultiplayerMode = true;
  for (uint8_t id : {uint8_t{254}, uint8_t{SignItemId}}) {
    ItemStack stack(id, 5, 9);
    EXPECT_EQ(stack.GetItem(), nullptr);
    EXPECT_EQ(stack.MaxStackSize(), 64);
    EXPECT_EQ(stack.ItemName() + stack.DisplayItemName(), "");
    EXPECT_FALSE(stack.IsItemStackDamageable() || stack.NeedToRemove());
    stack.OnBlockDestroyed(STONE_ID);
    stack.OnEntityHit();
    EXPECT_EQ(stack.ItemDurability(), 9);
  }
  Globals::IsMultiplayerMode = false;
  EXPECT_NE(ItemStack(SignItemId).GetItem(), nullptr);
}
