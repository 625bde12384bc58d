/*
 * Follows dropped items through the ticks of a Meadow: how they fall, join, grow old, fly to a
 * player and come back with their chunk. Drop puts an item in place, ticks let it act, and
 * CountsIn reads what is left in the chunk. Pockets and Collector play the part of the player,
 * whose room decides how much of a stack is taken. The tests of the record take the chunk off the
 * map and put it back, often with the clock changed in between.
 */
#include "entities/things/DroppableItem.h"

#include "support/Meadow.h"
#include "support/Playground.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

constexpr int kStone = BlockSet::STONE_ID, kDirt = BlockSet::DIRT_ID;

// The count must be above 0, since Entity::Drop gives null for an empty stack and the result is
// used unchecked. The motion is taken away so that the item stays over the place it was given.
DroppableItem& Drop(int id, int count, Vector3 place, bool isDrop = false) {
  const ItemStack stack(static_cast<uint8_t>(id), static_cast<uint8_t>(count));
  auto& item = static_cast<DroppableItem&>(*Entity::Drop(stack, place, isDrop));
  item.Motion = Vector3(0);
  return item;
}

// Each entity is taken for an item without a check, so nothing else may be in the chunk when this
// is called.
std::vector<int> CountsIn(Meadow& meadow, Vector2i chunk) {
  std::vector<int> counts;
  for (Entity* entity : meadow.map().GetChunk(chunk)->Entities())
    counts.push_back(static_cast<DroppableItem&>(*entity).Stack()->StackSize());
  return counts;
}

TEST(DroppableItem, FallsBouncesAndLies) {
  Meadow meadow;
  DroppableItem& item = Drop(kStone, 1, {0, kGround + 3, 0});
  bool hasLanded = false;
  float bounce = 0;
  for (int tick = 0; tick < 60; ++tick) {
    meadow.Tick();
    hasLanded |= item.IsGrounded;
    // Heights count only from the first landing on, or the start at 3 would pass for a bounce.
    if (hasLanded) bounce = std::max(bounce, item.NextPosition().y - kGround);
  }
  EXPECT_TRUE(bounce > 0.2f && bounce < 1.5f) << bounce;
  EXPECT_NEAR(item.NextPosition().y, kGround, 0.001f);
}

// Else it would fly off without its chunk, which would then store it somewhere else.
TEST(DroppableItem, StaysWhereItIsOutOfView) {
  Meadow meadow;
  DroppableItem& item = Drop(kStone, 1, {0, kGround + 3, 0});
  meadow.Tick();
  const Vector3 place = item.NextPosition();
  // It is still in the air here, so that a fall which went on would show.
  item.Disable();
  meadow.Tick(20);
  EXPECT_EQ(item.NextPosition(), place);
}

TEST(DroppableItem, JoinsItsNeighboursWhenOneStackHoldsAll) {
  struct Case {
    std::vector<std::pair<int, int>> items;  // id and count
    std::vector<int> counts;
  };
  // 20 and 40 make one stack of 60, but 40 and 40 would be 80, and then nothing is moved over, not
  // even a part. Stone and dirt stay apart, and three single stones end as one stack of 3.
  for (const Case& test :
       {Case{{{kStone, 20}, {kStone, 40}}, {60}}, Case{{{kStone, 40}, {kStone, 40}}, {40, 40}},
        Case{{{kStone, 1}, {kDirt, 1}}, {1, 1}}, Case{{{kStone, 1}, {kStone, 1}, {kStone, 1}}, {3}}}) {
    Meadow meadow;
    for (auto [id, count] : test.items) Drop(id, count, {0, kGround, 0});
    meadow.Tick(5);
    EXPECT_EQ(CountsIn(meadow, {0, 0}), test.counts);
  }
}

TEST(DroppableItem, IsGoneAfterThreeMinutesInWhichThePlayerLives) {
  Meadow meadow;
  Walker& player = meadow.Add<Walker>({8, kGround, 8});
  LivingEntity::LocalPlayer = player;
  Handle<DroppableItem> item = Drop(kStone, 1, {0, kGround, 0});
  meadow.Tick(1);
  // Three minutes are 3600 ticks. The age is 1 + 3590 + 5 = 3596 when the player dies, and the
  // 5000 ticks after that do not count. Three more make 3599, so the item is still there, and the
  // next three take it past 3600.
  meadow.clock.Init(meadow.clock.Ticks() + 3590);
  meadow.Tick(5);
  player.SetHealth(0);
  meadow.Tick(5000);
  player.SetHealth(20);
  meadow.Tick(3);
  EXPECT_TRUE(item);
  meadow.Tick(3);
  EXPECT_FALSE(item);
}

// ---- The player ----

// Takes so many items, one slot for each kind.
struct Pockets : TestInventory {
  int room = 1000;
  bool CanPutToInventory(const ItemStack&) const override { return room > 0; }
  bool AddItemStackToInventory(ItemStack& stack) override {
    const int taken = std::min<int>(room, stack.StackSize());
    room -= taken;
    items[stack.ItemId()] += taken;
    // What did not fit stays in the stack of the caller, and the result is true even then.
    stack.SetStackSize(static_cast<uint8_t>(stack.StackSize() - taken));
    return true;
  }
  std::map<int, int> items;
};

// The walker belongs to the meadow, so a Collector must not be used after its meadow is gone.
struct Collector : TestPlayer {
  explicit Collector(Meadow& meadow) : walker(meadow.Add<Walker>({0, kGround, 0})) {}
  Entity& Body() override { return walker; }
  IPlayerInventory& Inventory() override { return pockets; }
  Walker& walker;
  Pockets pockets;
};

TEST(DroppableItem, FliesToThePlayerAndLeavesTheRest) {
  // Of 15 stones, a room of 64 takes all, a room of 10 leaves 5, and with no room the item does
  // not even set out.
  for (auto [room, left] : std::vector<std::pair<int, std::vector<int>>>{{64, {}}, {10, {5}}, {0, {15}}}) {
    Meadow meadow;
    Collector player(meadow);
    player.pockets.room = room;
    Handle<DroppableItem> item = Drop(kStone, 15, {-1, kGround, 0});
    meadow.Tick(2);
    item->OnCollideWithPlayer(player);
    // An item that will be taken is disabled at the touch, while one without room stays as it was.
    EXPECT_EQ(item->Enabled(), room == 0);
    meadow.Tick(2);
    EXPECT_EQ(item->IsMovingToPlayer(), room > 0);
    meadow.Tick(8);
    EXPECT_EQ(player.pockets.items[kStone], 15 - (left.empty() ? 0 : left[0]));
    EXPECT_EQ(item.operator bool(), !left.empty());
    // The walker is in the same chunk, and CountsIn would take it for an item.
    player.walker.Dispose();
    EXPECT_EQ(CountsIn(meadow, {0, 0}), left);
  }
}

TEST(DroppableItem, WaitsBeforeThePlayerGetsItBack) {
  Meadow meadow;
  Collector player(meadow);
  DroppableItem& thrown = Drop(kStone, 1, {1, kGround, 0}, true);
  DroppableItem& dug = Drop(kDirt, 1, {1, kGround, 0});
  // The thrown item is touched once before each tick. It still waits when exactly InactivePeriod
  // ticks have passed and sets out one tick later, while the dug one goes at the first touch.
  for (int tick = 0; tick <= DroppableItem::InactivePeriod + 1; ++tick) {
    thrown.OnCollideWithPlayer(player);
    EXPECT_EQ(thrown.IsMovingToPlayer(), tick > DroppableItem::InactivePeriod) << tick;
    if (tick == 0) {
      dug.OnCollideWithPlayer(player);
      EXPECT_TRUE(dug.IsMovingToPlayer());
    }
    meadow.Tick(1);
  }
}

TEST(DroppableItem, KeepsItsAgeInTheRecord) {
  Meadow meadow;
  meadow.clock.Init(5000);
  Drop(kStone, 7, {0, kGround, 0});
  meadow.Tick(1);
  meadow.clock.Init(5100);
  // Holding the chunk keeps it alive after the map has let go of it.
  ChunkPtr chunk = meadow.map().GetChunk({0, 0});
  meadow.map().Clear();
  meadow.Tick(1);
  meadow.map().SetChunk(chunk);
  meadow.Tick(1);
  ASSERT_THAT(CountsIn(meadow, {0, 0}), ElementsAre(7));
  const auto& item = static_cast<DroppableItem&>(*chunk->Entities()->front());
  // The time of the drop comes back from the record. It is not 5100, the time at which the chunk
  // was stored.
  EXPECT_EQ(item.CreateTime(), 5000);
  EXPECT_EQ(item.Stack()->ItemId(), kStone);
}

TEST(DroppableItem, DoesNotComeBackFromTheFuture) {
  Meadow meadow;
  meadow.clock.Init(INT64_MAX / 2);
  Drop(kStone, 7, {0, kGround, 0});
  meadow.Tick(1);
  ChunkPtr chunk = meadow.map().GetChunk({0, 0});
  meadow.map().Clear();
  meadow.Tick(1);
  meadow.clock.Init(100);
  meadow.map().SetChunk(chunk);
  meadow.Tick(1);
  ASSERT_THAT(CountsIn(meadow, {0, 0}), ElementsAre(7));
  // The record holds a time far beyond the new clock of 100, and taken as it is it would give the
  // item a negative age.
  EXPECT_LE(static_cast<DroppableItem&>(*chunk->Entities()->front()).CreateTime(), meadow.clock.Ticks());
}

TEST(DroppableItem, OneWithoutAStackIsGone) {
  Meadow meadow;
  Handle<SceneEntity> item = EntityList::Instance()->Instantiate("Item", {0, kGround, 0});
  meadow.Tick(2);
  EXPECT_FALSE(item);
  // Neither the id 255 nor a count of 0 makes an entity, so callers of Entity::Drop have to expect
  // null.
  EXPECT_EQ(Entity::Drop(ItemStack(uint8_t(255)), {0, kGround, 0}, false), nullptr);
  EXPECT_EQ(Entity::Drop(ItemStack(kStone, 0), {0, kGround, 0}, false), nullptr);  // a chest from a file may hold it
}

}  // namespace
