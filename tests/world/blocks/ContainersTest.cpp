/*
 * Puts furnaces, chests and signs into a small world and follows what their tile entities hold
 * while time passes, blocks are dug or the game type changes. Smithy keeps one furnace and the
 * means to tick it; the other tests use a Playground or a bare chest. Cells are compared as text,
 * "id:metadata", so a furnace that lights shows as another id in the same place. The game type is
 * global, so tests that change it set it back to Survival before they end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/Playground.h"
#include "world/blocks/ChestTileEntity.h"
#include "world/blocks/FurnaceTileEntity.h"
#include "world/blocks/SignTileEntity.h"

using namespace BlockSet;

namespace {

// Makes a new stack on each call, so no two slots ever share one.
SharedStack Stack(uint8_t id, uint8_t count = 1, int16_t durability = 0) {
  return std::make_shared<ItemStack>(id, count, durability);
}

class Smithy : public Playground {
 public:
  Smithy() {
    // The block has to stand before its tile entity can be fetched from the chunk. The position is
    // initialized by then, as members are set before this body runs.
    Put(position, FURNACE_ID, 4);
    furnace = Chunk().GetChunkBlockTileEntity<FurnaceTileEntity>(position);
  }
  ::Chunk& Chunk() { return *map.GetChunk({0, 0}); }
  void Tick(int times) {
    for (int i = 0; i < times; ++i) keeper.Tick();
  }
  // An empty slot holds null and counts as 0.
  int Count(FurnaceTileEntity::Slot slot) const {
    SharedStack stack = furnace->GetItem(slot);
    return stack ? stack->StackSize() : 0;
  }

  const Vector3i position{3, 64, 5};
  std::shared_ptr<FurnaceTileEntity> furnace;
};

}  // namespace

TEST(Furnace, SmeltsAndBurnsInItsCell) {
  Smithy smithy;
  smithy.furnace->SetItem(FurnaceTileEntity::Source, Stack(IRON_ORE_ID, 9));
  smithy.furnace->SetItem(FurnaceTileEntity::Fuel, Stack(Coal, 2));
  // Filling the slots may have set the flag. Cleared here, it can only be set again by the ticks
  // below.
  smithy.Chunk().WasChanged = false;

  struct Moment {
    int ticks;
    std::string cell;
    int ores, coals, ingots;
  };
  // The ticks add up from row to row. An ingot takes 200 ticks and a coal lasts 1600, enough for
  // 8. The second coal is lit at tick 1601, the ninth ingot is done at 1800, and the fire burns on
  // for nothing until 3200. One tick later 119 turns back into 61 and keeps its metadata 4.
  for (const Moment& moment : std::vector<Moment>{{1, "119:4", 9, 1, 0},
                                                  {199, "119:4", 8, 1, 1},
                                                  {1400, "119:4", 1, 1, 8},
                                                  {1, "119:4", 1, 0, 8},  // the next coal, without a pause
                                                  {1599, "119:4", 0, 0, 9},
                                                  {1, "61:4", 0, 0, 9}}) {
    smithy.Tick(moment.ticks);
    EXPECT_EQ(smithy.At(smithy.position), moment.cell);
    EXPECT_EQ(smithy.Count(FurnaceTileEntity::Source), moment.ores);
    EXPECT_EQ(smithy.Count(FurnaceTileEntity::Fuel), moment.coals);
    EXPECT_EQ(smithy.Count(FurnaceTileEntity::Result), moment.ingots);
  }
  EXPECT_TRUE(smithy.Chunk().WasChanged);
}

TEST(Furnace, TakesFuelOnlyForWhatItCanSmelt) {
  struct Case {
    SharedStack source, fuel, result;
    bool burns;
  };
  // Besides a source and a fuel that fit, the result needs room: 63 ingots leave space for one
  // more, 64 do not, and another metal blocks the slot.
  for (const Case& c : std::vector<Case>{{nullptr, Stack(Coal), nullptr, false},
                                         {Stack(Fish), Stack(Coal), nullptr, false},
                                         {Stack(IRON_ORE_ID), nullptr, nullptr, false},
                                         {Stack(IRON_ORE_ID), Stack(COBBLE_ID), nullptr, false},
                                         {Stack(IRON_ORE_ID), Stack(Coal), Stack(IRON_INGOT_ID, 63), true},
                                         {Stack(IRON_ORE_ID), Stack(Coal), Stack(IRON_INGOT_ID, 64), false},
                                         {Stack(IRON_ORE_ID), Stack(Coal), Stack(GOLD_INGOT_ID), false}}) {
    Smithy smithy;
    // Slots 0, 1 and 2 are the source, the fuel and the result.
    smithy.furnace->SetItem(0, c.source);
    smithy.furnace->SetItem(1, c.fuel);
    smithy.furnace->SetItem(2, c.result);
    smithy.Tick(5);
    EXPECT_EQ(smithy.furnace->IsBurning(), c.burns);
    // Fuel is used up when the fire is lit, so after 5 ticks the only coal is gone although
    // nothing is smelted yet.
    EXPECT_EQ(smithy.Count(FurnaceTileEntity::Fuel), c.fuel && !c.burns ? 1 : 0);
  }
}

TEST(Furnace, StartsCookingAnewAfterAPause) {
  Smithy smithy;
  smithy.furnace->SetItem(FurnaceTileEntity::Source, Stack(SAND_ID, 2));
  smithy.furnace->SetItem(FurnaceTileEntity::Fuel, Stack(STICK_ID));
  smithy.Tick(99);
  EXPECT_EQ(smithy.furnace->FurnaceCookTime(), 99);
  // The stick burns out within these 10 ticks, far from the 200 an item needs, and the 99 already
  // cooked are lost.
  smithy.Tick(10);
  EXPECT_EQ(smithy.furnace->FurnaceCookTime(), 0);
}

TEST(Containers, SpillWhatTheyHoldWhenRemoved) {
  for (int id : {CHEST_ID, FURNACE_ID}) {
    Playground ground;
    ground.Put({3, 64, 5}, id);
    ChunkPtr chunk = ground.map.GetChunk({0, 0});
    // This pointer keeps the tile entity alive after its block is gone, which the second half of
    // the test depends on.
    SharedTileEntity kept = chunk->GetChunkBlockTileEntity({3, 64, 5});
    kept->Inventory()->SetItem(1, Stack(Coal, 7));
    kept->Inventory()->SetItem(99, Stack(Coal, 7));  // no such slot

    ground.Dig({3, 64, 5});
    // Just 7 coals fall, so what was put into slot 99 is not kept anywhere.
    EXPECT_THAT(ground.drops, testing::UnorderedElementsAre(testing::Pair(id, 1), testing::Pair(Coal, 7)));
    EXPECT_EQ(chunk->GetChunkBlockTileEntity({3, 64, 5}), nullptr);
    // The slots must be empty after the spill, or whoever still holds the container could take the
    // same coal again.
    EXPECT_EQ(kept->Inventory()->GetItem(1), nullptr);

    // Whoever still holds it changes nothing in the world.
    kept->Inventory()->SetItem(0, Stack(IRON_ORE_ID));
    // Ore and coal in slots 0 and 1 would light a standing furnace. A removed one must not write a
    // burning furnace into the empty cell.
    kept->Inventory()->SetItem(1, Stack(Coal));
    for (int i = 0; i < 3; ++i) ground.keeper.Tick();
    kept->UpdateEntity(ground.map);
    EXPECT_EQ(ground.At({3, 64, 5}), "0:0");
  }
}

TEST(Chest, FillsStacksOfTheSameVariantFirst) {
  struct Case {
    std::map<int, SharedStack> before;
    ItemStack added;
    std::map<int, std::string> after;  // "id:durability x count"
  };
  // 60 and 10 make a full stack of 64 and 6 in the next slot. Slabs of variants 0 and 4 stay
  // apart, and picks don't stack even when equally worn.
  for (const Case& c : std::vector<Case>{
           {{{0, Stack(COBBLE_ID, 60)}}, ItemStack(COBBLE_ID, 10), {{0, "4:0x64"}, {1, "4:0x6"}}},
           {{{3, Stack(COBBLE_ID, 10)}}, ItemStack(COBBLE_ID, 10), {{3, "4:0x20"}}},
           {{{0, Stack(SLAB_ID, 10, 0)}}, ItemStack(SLAB_ID, 5, 4), {{0, "44:0x10"}, {1, "44:4x5"}}},
           {{{0, Stack(WOOD_PICK_ID, 1, 59)}}, ItemStack(WOOD_PICK_ID, 1, 59), {{0, "28:59x1"}, {1, "28:59x1"}}}}) {
    // The switch is shared by all stacks, so the test sets it and doesn't depend on what ran
    // before.
    ItemStack::CanChange = true;
    ChestTileEntity chest;
    for (const auto& [slot, stack] : c.before) chest.SetItem(slot, stack);
    // A copy, because AddItemStack takes what it stores out of the stack it is given.
    ItemStack added = c.added;
    EXPECT_TRUE(chest.AddItemStack(added, added.StackSize()));
    EXPECT_EQ(added.StackSize(), 0);
    std::map<int, std::string> after;
    for (int slot = 0; slot < ChestTileEntity::ChestSize; ++slot) {
      if (SharedStack stack = chest.GetItem(slot))
        after[slot] = std::to_string(stack->ItemId()) + ":" + std::to_string(stack->ItemDurability()) + "x" +
                      std::to_string(stack->StackSize());
    }
    EXPECT_EQ(after, c.after);
  }
}

TEST(Chest, KeepsWhatFindsNoRoomInTheStack) {
  ChestTileEntity chest;
  for (SharedStack& slot : chest.Contents()) slot = Stack(COBBLE_ID, 64);
  // The last slot has room for 3, so 7 of the 10 stay behind. Storing a part already counts as
  // success; only when nothing fits is the answer false.
  chest.GetItem(26)->SetStackSize(61);
  ItemStack added(COBBLE_ID, 10);
  EXPECT_TRUE(chest.AddItemStack(added, 10));
  EXPECT_EQ(added.StackSize(), 7);
  EXPECT_FALSE(chest.AddItemStack(added, 7));
  EXPECT_EQ(added.StackSize(), 7);
}

TEST(Signs, KeepTheirTextWhileTheyStand) {
  for (GameType type : {GameType::Survival, GameType::Creative}) {
    // Set before the world is made, so that all that follows happens in one game type.
    Globals::GameType = type;
    Playground ground;
    std::vector<std::string> shown;
    std::vector<Vector3i> opened;
    // Both subscriptions have to be held for as long as they should listen. They are declared
    // after the lists they write to and so end before them.
    auto showing =
        SignTileEntity::TitleChanged().Subscribe([&](const SignTileEntity& sign) { shown.push_back(sign.Title()); });
    auto clicks = Block::Clicked().Subscribe([&](uint8_t, Vector3i position, int) { opened.push_back(position); });
    ground.player.Hold(SignItemId);
    // Used on the top of row 63, the sign stands in row 64, and the click reported for that cell
    // is what opens it for writing.
    ground.Use({3, 63, 5}, CardinalDirections::Top);
    EXPECT_THAT(opened, testing::ElementsAre(Vector3i(3, 64, 5)));

    ChunkPtr chunk = ground.map.GetChunk({0, 0});
    auto sign = chunk->GetChunkBlockTileEntity<SignTileEntity>({3, 64, 5});
    chunk->WasChanged = false;
    sign->SetTitle("Home");
    EXPECT_TRUE(chunk->WasChanged);

    ground.map.RemoveBlock({3, 64, 5});  // as when another player digs it
    EXPECT_EQ(chunk->GetChunkBlockTileEntity({3, 64, 5}), nullptr);
    // Removal has to announce an empty title, or the old text would stay in view without its sign.
    EXPECT_THAT(shown, testing::ElementsAre("Home", ""));
  }
  Globals::GameType = GameType::Survival;
}

TEST(Containers, StayClosedInCreativeGames) {
  for (int id : {CHEST_ID, FURNACE_ID, WORK_BENCH_ID}) {
    Playground ground;
    ground.Put({3, 64, 5}, id);
    EXPECT_TRUE(ground.Tap({3, 64, 5}));
    // Changed only after the first tap, so the same block in the same place answers differently
    // through the game type alone.
    Globals::GameType = GameType::Creative;
    EXPECT_FALSE(ground.Tap({3, 64, 5}));
    Globals::GameType = GameType::Survival;
  }
}
