#include "player/InventoryPlayer.h"

#include <gmock/gmock.h>

#include "engine/Errors.h"
#include "entities/things/DroppableItem.h"
#include "support/Camp.h"
#include "world/items/Item.h"

using namespace BlockSet;
using testing::ElementsAre;

namespace {

// "64x1 36x1 -": the first slots.
std::string Slots(std::span<const SharedStack> slots, size_t count) {
  std::string text;
  for (const SharedStack& slot : slots.first(count))
    text += slot ? std::to_string(slot->StackSize()) + "x" + std::to_string(slot->ItemId()) + " " : "- ";
  return text;
}

void Fill(InventoryPlayer& bag, int id) {
  while (bag.GetFirstEmptyStackIndex() >= 0) {
    ItemStack stack(static_cast<uint8_t>(id), 64);
    bag.AddItemStackToInventory(stack);
  }
}

}  // namespace

TEST(InventoryPlayer, StoresInStacksOfTheSameKindFirstThenInEmptySlots) {
  Camp camp;
  ItemStack stone(STONE_ID, 100), picks(WOOD_PICK_ID, 3, 59), slabs(SLAB_ID, 5, 1), more(STONE_ID, 30);
  for (ItemStack* stack : {&stone, &picks, &slabs, &more}) {
    camp.Bag().AddItemStackToInventory(*stack);
    EXPECT_EQ(stack->StackSize(), 0);
  }
  EXPECT_EQ(Slots(camp.Bag().Contents(), 6), "64x1 64x1 3x28 5x44 2x1 - ");
  EXPECT_EQ(Slots(camp.Bag().HotBar(), 6), "64x1 64x1 3x28 5x44 2x1 - ");
  EXPECT_EQ(camp.Bag().HotBar()[1], camp.Bag().GetItem(1));  // the very same

  Fill(camp.Bag(), DIRT_ID);
  ItemStack rest(STONE_ID, 100);
  camp.Bag().AddItemStackToInventory(rest);
  EXPECT_EQ(rest.StackSize(), 100 - 62);
}

TEST(InventoryPlayer, CountsAndTakesOverSeveralStacks) {
  Camp camp;
  for (ItemStack stack :
       {ItemStack(STONE_ID, 64), ItemStack(SLAB_ID, 5, 1), ItemStack(SLAB_ID, 7, 2), ItemStack(STONE_ID, 10)}) {
    camp.Bag().AddItemStackToInventory(stack);
  }
  EXPECT_EQ(camp.Bag().GetItemCount(STONE_ID, 9), 74);
  EXPECT_EQ(camp.Bag().GetItemCount(SLAB_ID, 2), 7);
  camp.Bag().DecreaseStackSize(ItemStack(STONE_ID, 70));
  EXPECT_EQ(Slots(camp.Bag().Contents(), 4), "- 5x44 7x44 4x1 ");
}

TEST(InventoryPlayer, MakesRoomInTheHotBarForWhatIsTakenIntoTheHand) {
  Camp camp;
  for (int id : {1, 2, 3, 4, 5, 12, 13, 14, 15, 16}) {
    ItemStack stack(static_cast<uint8_t>(id));
    camp.Bag().AddItemStackToInventory(stack);
  }
  camp.player.SetCurrentItem(camp.Bag().GetItem(9));  // the tenth
  EXPECT_EQ(Slots(camp.Bag().HotBar(), 9), "1x16 1x1 1x2 1x3 1x4 1x5 1x12 1x13 1x14 ");
  EXPECT_EQ(camp.Bag().CurrentItemIndex(), 0);

  camp.player.SetCurrentItem(6);
  camp.Bag().SetHotBarCount(5);  // the window has become narrower
  EXPECT_EQ(camp.Bag().CurrentItem(), nullptr);
  EXPECT_EQ(camp.Bag().CurrentItemIndex(), -1);
  EXPECT_EQ(camp.Bag().HotBar().size(), 5u);

  camp.player.SetCurrentItem(camp.Bag().GetItem(6));  // which lay in the slot that has gone
  camp.Bag().SetHotBarCount(9);
  EXPECT_EQ(Slots(camp.Bag().HotBar(), 9), "1x13 1x16 1x1 1x2 1x3 1x5 1x12 - 1x14 ");
}

TEST(InventoryPlayer, LetsGoOfAToolAsItWearsOut) {
  Camp camp;
  const SharedStack axe = camp.Hold(WOOD_AXE_ID);  // 59 uses, an odd number
  while (axe->ItemDurability() > 1) axe->DamageItem(1);
  axe->OnEntityHit();  // takes two
  EXPECT_EQ(camp.Bag().GetFirstStackIndex(*axe), -1);
  EXPECT_EQ(camp.Bag().CurrentItem(), nullptr);
}

TEST(InventoryPlayer, NeverLosesArmourThatIsExchanged) {
  Camp camp;
  const auto wear = [&](int id, int count) {
    ItemStack stack(ItemSet::Get(static_cast<uint8_t>(id)), static_cast<uint8_t>(count));
    camp.Bag().AddItemStackToInventory(stack);
    Fill(camp.Bag(), DIRT_ID);
    camp.Bag().WearArmor(camp.Bag().GetItem(camp.Bag().GetInventorySlotContainItem(id)));
  };
  const uint8_t gold = 136, iron = 144;
  wear(gold, 1);
  wear(iron, 1);  // there was room for one of them only
  EXPECT_EQ(camp.Bag().ArmorContents()[0]->ItemId(), iron);
  EXPECT_TRUE(camp.Bag().HasItem(gold));

  camp.Bag().Clear(camp.Bag().GetInventorySlotContainItem(DIRT_ID));
  wear(PUMPKIN_ID, 2);  // one stays in the slot
  EXPECT_EQ(camp.Bag().ArmorContents()[0]->ItemId(), PUMPKIN_ID);
  EXPECT_FALSE(camp.Bag().HasItem(iron));
  EXPECT_THAT(camp.In({0, 0}), testing::Contains("Item"));  // so it lies at his feet

  EXPECT_THROW(InventoryPlayer::GetArmorType(ItemSet::Get(IRON_SWORD_ID)), InvalidOperationError);
}

TEST(InventoryPlayer, WearsArmourByAQuarterOfEachBlow) {
  struct Case {
    int damage, wear;
  };
  for (const Case& c : {Case{3, 1}, {9, 2}, {10, 2}}) {
    Camp camp;
    for (int id : {PUMPKIN_ID + 0, 145, 146}) {
      ItemStack stack(ItemSet::Get(static_cast<uint8_t>(id)));
      const int full = stack.ItemDurability();
      camp.Bag().SetItem(camp.Bag().MaxSize() + (id == PUMPKIN_ID ? 0 : id - 144), stack.Copy());
      camp.Bag().DamageArmor(c.damage);
      const SharedStack worn = camp.Bag().GetItem(camp.Bag().MaxSize() + (id == PUMPKIN_ID ? 0 : id - 144));
      EXPECT_EQ(full - worn->ItemDurability(), id == PUMPKIN_ID ? 0 : c.wear);
    }
    EXPECT_EQ(camp.Bag().TotalArmorValue(), 6 + 5);
  }
}

TEST(InventoryPlayer, KnowsHowLongToDigAndWhatComesOfIt) {
  struct Case {
    int tool, block;
    float seconds;
    bool harvests;
  };
  Camp camp;
  for (const Case& c : std::vector<Case>{{0, STONE_ID, 1.5f * 4.995f * 0.75f, false},
                                         {WOOD_PICK_ID, STONE_ID, 1.5f * 1.5f / 2 * 0.75f, true},
                                         {0, DIRT_ID, 0.5f * 1.5f * 0.75f, true},
                                         {IRON_SHOVEL_ID, DIRT_ID, 0.5f * 1.5f / 6 * 0.75f, true},
                                         {IRON_SHOVEL_ID, STONE_ID, 1.5f * 1.5f * 0.75f, false},
                                         {WOOD_PICK_ID, DIAMOND_ORE_ID, 3 * 4.995f / 2 * 0.75f, false},
                                         {IRON_PICK_ID, DIAMOND_ORE_ID, 3 * 1.5f / 6 * 0.75f, true},
                                         {0, BEDROCK_ID, -1 * 4.995f * 0.75f, false}}) {
    camp.player.SetCurrentItem(c.tool ? camp.Hold(c.tool) : nullptr);
    const Block& block = BlockSet::Get(static_cast<uint8_t>(c.block));
    EXPECT_NEAR(camp.Bag().GetCurrentToolDigTime(block), c.seconds, 1e-3f) << c.tool << " " << c.block;
    EXPECT_EQ(camp.Bag().CanHarvestBlock(block), c.harvests) << c.tool << " " << c.block;
  }
  camp.Hold(Bread);
  camp.player.SetFoodLevel(19);
  EXPECT_EQ(camp.Bag().GetCurrentToolDigTime(BlockSet::Get(DIRT_ID)), 2);  // the same press eats
}

TEST(InventoryPlayer, HasEverythingInCreativeGamesAndUsesNothingUp) {
  Camp camp(GameType::Creative);
  EXPECT_EQ(camp.Bag().MaxSize(), 256);
  for (const Item* item : ItemSet::All())
    EXPECT_EQ(camp.Bag().HasItem(item->Id()), !item->DontAddToPalette()) << item->Name();
  const SharedStack stone = camp.Bag().GetItem(0);
  stone->DecreaseItemCount(1);
  camp.Bag().CheckInventoryItems();
  EXPECT_EQ(camp.Bag().GetItem(0), stone);
  EXPECT_EQ(camp.Bag().GetCurrentToolDigTime(BlockSet::Get(OBSIDIAN_ID)), 0.3f);
}
