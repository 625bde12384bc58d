/*
 * Raises the events of the player's input by hand and checks what becomes of them in a small
 * world. A ray from the eyes goes through PlayerInput to GameActions, which strikes, mounts, eats,
 * places or digs; the cursor tells which block is marked. Creatures note the blows they get, so
 * the tests count those.
 */
#include "game/GameActions.h"

#include <gmock/gmock.h>

#include "player/FingerGesturesWrapper.h"
#include "player/HeldItem.h"
#include "player/PlayerInput.h"
#include "render/BlockCrushParticles.h"
#include "render/BlockCursor.h"
#include "support/Camp.h"

using namespace BlockSet;

namespace {

// The player stands at the origin and looks ahead, with his eyes at 65.1.
class GameActionsTest : public testing::Test {
 protected:
  GameActionsTest()
      : input(SceneObject::Create("Input").Add<PlayerInput>(
            camp.player, SceneObject::Create("Gestures").Add<FingerGesturesWrapper>())),
        cursor(SceneObject::Create("Cursor").Add<BlockCursor>(
            camp.map(), [this](const Block& block) { return camp.Bag().GetCurrentToolDigTime(block); })),
        actions(SceneObject::Create("Actions").Add<GameActions>(camp.map(), camp.player, input,
                                                                HeldItem::Make(camp.player), cursor)) {}

  void Tap(float pitch = 0) { input.Build.Raise(Sight(pitch)); }
  // A positive pitch looks down: 40 degrees meets the ground in front of the player, 0 goes level
  // over it.
  Ray Sight(float pitch = 0) { return {camp.player.Head->Position(), FromEuler({pitch, 0, 0}) * Vector3(0, 0, 1)}; }

  // The order matters, since members are made as they are declared: input and cursor take the
  // player and map of camp, and actions takes all three.
  Camp camp;
  PlayerInput& input;
  BlockCursor& cursor;
  GameActions& actions;
};

}  // namespace

TEST_F(GameActionsTest, ATapStrikesTheNearestCreatureUnlessABlockHidesIt) {
  Walker& far = camp.Add<Walker>({0, kGround, 4});
  Walker& near = camp.Add<Walker>({0, kGround, 2.5f});
  Tap();
  EXPECT_EQ(near.damages.size(), 1u);
  EXPECT_EQ(far.damages.size(), 0u);

  near.Object().Destroy();
  camp.Tick(21);
  // The count runs on through the loop. With the wall at 5 the creature at 4 gets its one blow;
  // the walls at 4 and 3 must add none, so the total stays 1.
  for (auto [wall, blows] : {std::pair{5, 1u}, {4, 1u}, {3, 1u}}) {  // as near as the creature, it hides it
    camp.map().RemoveBlock({0, 64, wall + 1});
    camp.Put({0, 64, wall}, STONE_ID);
    Tap(15);
    EXPECT_EQ(far.damages.size(), blows) << wall;
    camp.Tick(21);
  }
}

TEST_F(GameActionsTest, ABareHandMountsAHorseAndSneakingGetsOff) {
  HobbyHorse& horse = camp.Add<HobbyHorse>({0, kGround, 2});
  camp.Hold(STONE_ID);
  Tap();
  EXPECT_FALSE(horse.isRidden);
  EXPECT_EQ(horse.damages.size(), 1u);

  camp.player.SetCurrentItem(nullptr);
  Tap();
  EXPECT_TRUE(horse.isRidden);
  actions.Move({0, 1});  // without a saddle it goes where it likes
  EXPECT_EQ(camp.player.MoveStrafing, 0);
  actions.Sneak(true);
  EXPECT_FALSE(horse.isRidden);
  EXPECT_FALSE(camp.player.IsRidingHorse());
}

TEST_F(GameActionsTest, OnlyTheBlockThatWasBegunBreaks) {
  camp.Hold(WOOD_PICK_ID);
  input.DigStart.Raise(Sight(40));
  // Kept as a copy, because the next Dig meets another block and clears the mark.
  const Vector3i begun = *cursor.MarkedBlock();
  input.Dig.Raise(Sight(70));
  EXPECT_EQ(camp.map().GetBlockData(begun).Id(), STONE_ID);
  EXPECT_FALSE(cursor.MarkedBlock());

  input.DigStart.Raise(Sight(40));
  input.Dig.Raise(Sight(40));
  EXPECT_TRUE(camp.map().GetBlockData(begun).IsEmpty());
  EXPECT_EQ(camp.Bag().CurrentItem()->ItemDurability(), 58);
}

// Both events of a dig are raised, yet only one loaf goes: food rises from 10 to 15 and the stack
// falls from 2 to 1.
TEST_F(GameActionsTest, EatsInsteadOfDiggingWhileHungry) {
  camp.Hold(Bread, 2);
  camp.player.SetFoodLevel(10);
  input.DigStart.Raise(Sight(40));
  input.Dig.Raise(Sight(40));
  EXPECT_EQ(camp.player.FoodLevel(), 15);
  EXPECT_EQ(camp.Bag().CurrentItem()->StackSize(), 1);
  EXPECT_FALSE(cursor.MarkedBlock());
}

TEST_F(GameActionsTest, AGuestOfAReadOnlyRoomStrikesCreaturesButChangesNoBlock) {
  actions.IsReadOnly = true;
  camp.Hold(DIRT_ID, 5);
  Tap(40);
  EXPECT_EQ(camp.Bag().CurrentItem()->StackSize(), 5);
  // Select and DigStart are both tried, as either could mark a block.
  input.Select.Raise(Sight(40));
  input.DigStart.Raise(Sight(40));
  EXPECT_FALSE(cursor.MarkedBlock());

  Walker& near = camp.Add<Walker>({0, kGround, 2.5f});
  Tap();
  EXPECT_EQ(near.damages.size(), 1u);
}
