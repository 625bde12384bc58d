/*
 * Covers blocks that fill two cells or change when tapped: doors, beds, gates and fences. Tests
 * place them through the player's hand or straight into the map, tap or dig them, and compare
 * cells as "id:metadata". In doors and beds 8 marks the upper half or the head, in doors and gates
 * 4 marks open, and the low two bits give the direction. Both halves must change together, yet
 * neither may touch a neighbour that isn't its own other half.
 */
#include "world/blocks/Doors.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/Playground.h"
#include "world/blocks/BedBlock.h"
#include "world/blocks/Fences.h"

using namespace BlockSet;
using enum CardinalDirections;

TEST(Doors, OpenAndCloseAsAWhole) {
  Playground ground;
  std::string sounds;
  auto heard = ground.map.Sounded.Subscribe([&](std::string_view clip, Vector3i) { (sounds += clip) += " "; });
  ground.player.Hold(WoodDoorItem, 1);
  ground.Use({3, 63, 5}, Top);
  EXPECT_EQ(ground.player.inventory.CurrentItem(), nullptr);  // used up

  // 6 is direction 2 plus 4 for open, and 14 adds 8 for the upper half. A tap on either half has
  // to turn both.
  for (auto [tapped, lower, upper] : std::vector<std::tuple<int, std::string, std::string>>{
           {64, "62:6", "62:14"}, {65, "62:2", "62:10"}, {65, "62:6", "62:14"}}) {
    EXPECT_TRUE(ground.Tap({3, tapped, 5}));
    EXPECT_EQ(ground.At({3, 64, 5}), lower);
    EXPECT_EQ(ground.At({3, 65, 5}), upper);
  }
  EXPECT_TRUE(DoorBlock::IsDoorOpen(ground.map, {3, 65, 5}));
  // One sound for each tap, though two cells change.
  EXPECT_EQ(sounds, "DoorOpen DoorClose DoorOpen ");
}

TEST(Doors, SwingApartInPairs) {
  Playground ground;
  for (int x : {4, 3}) {
    ground.player.Hold(IronDoorItem);
    ground.Use({x, 63, 5}, Top);
  }
  EXPECT_EQ(ground.At({4, 64, 5}), "65:2");
  // The second door finds its neighbour and is placed with 5, which is direction 1 plus the open
  // bit. Turned that way it lies in the same plane as the first door, closed with 2.
  EXPECT_EQ(ground.At({3, 64, 5}), "65:5");
  EXPECT_EQ(ground.At({3, 65, 5}), "65:13");
  // Both stand in one plane.
  BlockData left = ground.map.GetBlockData({3, 64, 5}), right = ground.map.GetBlockData({4, 64, 5});
  EXPECT_EQ(left.Size(), right.Size());
  EXPECT_EQ(left.CenterOffset(), right.CenterOffset());
}

// With one half gone, whatever took its place stays as it is.
TEST(TwoCells, LeaveOthersAlone) {
  struct Case {
    int id, metadata;
    Vector3i other;
    int otherId, otherMetadata;
  };
  // The other cell holds something that doesn't match: a different block, a second lower half
  // where an upper one belongs, or the head of a bed that lies in direction 0 and not 2.
  for (const Case& c : std::vector<Case>{{CLOSED_WOOD_DOOR_ID, 2, Vector3i::Up, CHEST_ID, 4},
                                         {CLOSED_WOOD_DOOR_ID, 2, Vector3i::Up, CLOSED_WOOD_DOOR_ID, 2},
                                         {CLOSED_WOOD_DOOR_ID, 10, Vector3i::Down, STONE_ID, 0},
                                         {BED_ID, 2, Vector3i::Forward, FURNACE_ID, 3},
                                         {BED_ID, 2, Vector3i::Forward, BED_ID, 8}}) {
    Playground ground;
    Vector3i position(3, 70, 5), other = position + c.other;
    ground.Put(position, c.id, c.metadata);
    ground.Put(other, c.otherId, c.otherMetadata);
    // Read after both blocks are in, so it shows what the tap and the break must leave untouched.
    std::string before = ground.At(other);
    ground.Tap(position);
    EXPECT_EQ(ground.At(other), before);
    Get(static_cast<uint8_t>(c.id)).BreakBlock(ground.map, position);
    EXPECT_EQ(ground.At(position), "0:0");
    EXPECT_EQ(ground.At(other), before);
  }
}

TEST(Beds, LieTheWayThePlayerLooks) {
  struct Case {
    CardinalDirections facing;
    Vector3i head;
    std::string foot, headCell;
  };
  // North leads to greater z and east to smaller x. The head has the direction of the foot plus 8,
  // as in 2 and 10.
  for (const Case& c : std::vector<Case>{{North, {3, 64, 6}, "75:2", "75:10"},
                                         {South, {3, 64, 4}, "75:0", "75:8"},
                                         {East, {2, 64, 5}, "75:3", "75:11"},
                                         {West, {4, 64, 5}, "75:1", "75:9"}}) {
    for (bool digsHead : {false, true}) {
      Playground ground;
      ground.player.facing = c.facing;
      ground.player.Hold(BedItem);
      ground.Use({3, 63, 5}, Top);
      EXPECT_EQ(ground.At({3, 64, 5}), c.foot);
      EXPECT_EQ(ground.At(c.head), c.headCell);

      ground.Dig(digsHead ? c.head : Vector3i(3, 64, 5));
      EXPECT_EQ(ground.At({3, 64, 5}) + ground.At(c.head), "0:00:0");
      // Either half may be dug, but only one bed falls.
      EXPECT_THAT(ground.drops, testing::ElementsAre(testing::Pair(BedItem, 1)));
    }
  }
}

TEST(Beds, NeedFirmGroundAndRoomForBothHalves) {
  // Each case spoils only the head's side: its ground is glass, leaves or a slab, or its cell is
  // taken. The foot would fit, but must not be placed alone.
  for (auto [position, id] : std::vector<std::pair<Vector3i, int>>{{{3, 63, 6}, GLASS_ID},
                                                                   {{3, 63, 6}, LEAVES_ID},
                                                                   {{3, 63, 6}, SLAB_ID},
                                                                   {{3, 64, 6}, SnowId},
                                                                   {{3, 64, 6}, CHEST_ID}}) {
    Playground ground;
    ground.Put(position, id);
    ground.player.Hold(BedItem);
    ground.Use({3, 63, 5}, Top);
    EXPECT_EQ(ground.At({3, 64, 5}), "0:0") << id;
  }
}

TEST(Gates, OpenAwayFromThePlayer) {
  // Opening adds 4 and turns the gate with the player: facing south makes 2 into 0 + 4, facing
  // north keeps 2 + 4. Someone looking along the gate, as east for 2, doesn't turn it. Closing
  // just takes the 4 away, so 6 becomes 2.
  for (auto [before, facing, after] : std::vector<std::tuple<int, CardinalDirections, std::string>>{
           {2, South, "216:4"}, {2, North, "216:6"}, {2, East, "216:6"}, {3, West, "216:5"}, {6, South, "216:2"}}) {
    Playground ground;
    ground.Put({3, 64, 5}, FenceGateId, before);
    ground.player.facing = facing;
    EXPECT_TRUE(ground.Tap({3, 64, 5}));
    EXPECT_EQ(ground.At({3, 64, 5}), after);
  }
}

// Nothing hops over a fence or a closed gate, and they begin on the ground.
TEST(Fences, AreTallerThanTheyLook) {
  Playground ground;
  auto boxOf = [&](Vector3i position) {
    BlockData cell = ground.map.GetBlockData(position);
    return cell.Block()->GetCollisionBoundingBox(cell, position, ground.map);
  };
  ground.Put({3, 64, 5}, FenceId);
  // Map x 3 is scene x -3. The post is an eighth of a cell wide and reaches from the ground at
  // 63.5 to 65, one and a half cells.
  EXPECT_EQ(boxOf({3, 64, 5}), AABB(-3.0625f, 63.5f, 4.9375f, -2.9375f, 65, 5.0625f));
  ground.Put({3, 64, 6}, FenceId);
  ground.Put({2, 64, 5}, GLASS_ID);
  // The box grows to the cell's edge at z 5.5 for the other fence, while glass doesn't join.
  EXPECT_EQ(boxOf({3, 64, 5}), AABB(-3.0625f, 63.5f, 4.9375f, -2.9375f, 65, 5.5f));
  ground.Put({2, 64, 5}, STONE_ID);
  // Stone does join. Map x 2 lies at scene x -2, so the greater x moves out to -2.5.
  EXPECT_EQ(boxOf({3, 64, 5}), AABB(-3.0625f, 63.5f, 4.9375f, -2.5f, 65, 5.5f));

  ground.Put({7, 64, 5}, FenceGateId, 2);
  EXPECT_EQ(boxOf({7, 64, 5}), AABB(-7.5f, 63.5f, 4.9375f, -6.5f, 65, 5.0625f));
  // Metadata 6 is the open gate, whose box has no size and lets everyone through.
  ground.Put({7, 64, 5}, FenceGateId, 6);
  EXPECT_EQ(boxOf({7, 64, 5}).Size(), Vector3(0));
}
