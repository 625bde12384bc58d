/*
 * Runs chat texts one after another for the same player and compares the first slot of the bag
 * with the id, count and durability that each should give.
 */
#include "game/ChatCommands.h"

#include <gtest/gtest.h>

#include "support/Camp.h"

TEST(ChatCommands, GivesByTheNumberOfWordsAndSurvivesNonsense) {
  struct Case {
    const char* text;
    int id, count, durability;
  };
  Camp camp;
  // One number is an id and gives 64. Two are id and durability. Three begin with the count, so
  // "20 35 4" is twenty of id 35. Cases with only a text leave the numbers zero, which stands for
  // an empty slot.
  for (const Case& wanted : std::vector<Case>{{"/giveme 1", 1, 64, 0},
                                              {"/giveme 35 4", 35, 1, 4},
                                              {"/giveme 20 35 4", 35, 20, 4},
                                              {"/giveme 1 2 three 4", 1, 64, 0},
                                              {"/giveme stone"},
                                              {"/giveme 1 x"},
                                              {"/giveme 0"},
                                              {"/giveme"},
                                              {"/spawn"},
                                              {"/spawn "},
                                              {"/spawn unicorn"},
                                              {"giveme 1"}}) {
    // Otherwise a stack from an earlier case would hide that a command gave nothing.
    camp.Bag().Clear();
    ChatCommands::Run(wanted.text, camp.player);
    const SharedStack stack = camp.Bag().GetItem(0);
    EXPECT_EQ(stack ? std::tuple(int(stack->ItemId()), int(stack->StackSize()), int(stack->ItemDurability()))
                    : std::tuple(0, 0, 0),
              std::tuple(wanted.id, wanted.count, wanted.durability))
        << wanted.text;
  }
}
