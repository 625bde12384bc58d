/*
 * Works the chest, furnace, crafting, armour and sign windows with simulated fingers and keys, and
 * compares their widgets with the inventory and the tile entities behind them. Items are put in
 * place first, then Open shows a window, whose widgets are looked up by name under Top(). Census
 * adds up the stacks wherever they lie, which lets the armour test and the random test at the end
 * show that moving items neither makes nor loses any.
 */
#include <random>

#include "hud/ToolboxFixture.h"

using namespace BlockSet;
using Slot = FurnaceTileEntity::Slot;

namespace {

class ToolboxWindowsTest : public testing::Test, protected ToolboxCamp {
 protected:
  static const SharedStack& StackIn(const Ui& slot) { return Control<ToolBtn>(slot)->Stack(); }

  // How many there are of each id and durability, wherever they lie.
  std::map<std::pair<int, int>, int> Census() {
    // Keyed by id and durability, so that splitting, merging or moving stacks leaves the sums
    // alone, while a lost, doubled or worn item changes them.
    std::map<std::pair<int, int>, int> census;
    for (std::span<SharedStack> slots : {Bag().Contents(), std::span<SharedStack>(Bag().ArmorContents()),
                                         chest->Contents(), furnace->Contents(), std::span(fallen)}) {
      for (const SharedStack& stack : slots) {
        if (!stack) continue;
        // The sums alone would not notice an overfull stack: 70 and 58 add up to the same as 64
        // and 64.
        EXPECT_TRUE(stack->StackSize() > 0 && stack->StackSize() <= stack->MaxStackSize());
        census[{stack->ItemId(), stack->ItemDurability()}] += stack->StackSize();
      }
    }
    return census;
  }
};

// ---- Chests ----

TEST_F(ToolboxWindowsTest, TheInventoryIsPackedAndTheChestIsNot) {
  Bag().SetItem(3, New(STONE_ID));
  Bag().SetItem(20, New(SAND_ID));
  chest->SetItem(26, New(DIRT_ID));
  Open(Type::Chest);
  // Of the filled slots 3 and 20 the latter comes second in the packed list, while the chest keeps
  // one button for each slot and so shows 000 empty.
  EXPECT_EQ(StackIn(Top()["Inventory"]["001"]), Bag().GetItem(20));
  EXPECT_FALSE(StackIn(Top()["Chest"]["000"]));
  EXPECT_EQ(StackIn(Top()["Chest"]["026"]), chest->GetItem(26));
}

TEST_F(ToolboxWindowsTest, TheLengthOfAPressIsTheAmount) {
  Give(STONE_ID, 64);
  Open(Type::Chest);
  const Ui slot = Top()["Inventory"]["000"];
  // About one second of holding moves half of the 64; the tolerance leaves room for where the
  // frames fall.
  Rest(slot, 1.05f);
  EXPECT_NEAR(Count(STONE_ID), 32, 3);
  const int left = Count(STONE_ID);
  Tap(slot);
  EXPECT_EQ(Count(STONE_ID), left - 1);
  Give(SAND_ID, 5);
  Rest(slot, 3);
  EXPECT_EQ(chest->GetItem(0)->StackSize(), 64);
  EXPECT_EQ(Count(SAND_ID), 5);  // it came under the finger before that was lifted
}

TEST_F(ToolboxWindowsTest, AFingerMovesNoneOfTheThingsThatComeToLieUnderIt) {
  for (auto [type, palette, things] : std::vector<std::tuple<Type, const char*, std::array<int, 3>>>{
           {Type::Chest, "Inventory", {STONE_ID, DIRT_ID, SAND_ID}},
           {Type::Armor, "Palette", {IronHelmet, IronBoots, IronLeggins}},
           {Type::Furnace, "Palette", {IRON_ORE_ID, GOLD_ORE_ID, RawChicken}}}) {
    for (const bool isThereBefore : {true, false}) {  // or comes in the very frame in which the list moves on
      Open(Type::None);
      Bag().Clear();
      for (int id : things) Give(id);
      Open(type);
      // Both places are taken before anything moves, because the list closes up once the first
      // thing is gone: the second slides to the first place and the third to the second.
      const Vector2 first = Screen::MiddleOf(Top()[palette]["000"]), second = Screen::MiddleOf(Top()[palette]["001"]);
      Screen::Down(first);
      if (isThereBefore) Screen::Down(second, 1);
      Input::SimulateTouchUp(0, Interface::ToPixels(first));
      isThereBefore ? Screen::RunFrames() : Screen::Down(second, 1);
      Screen::Up(second, 1);
      EXPECT_EQ(Count(things[0]), 0);
      EXPECT_EQ(Count(things[1]) + Count(things[2]), 2) << palette << " " << things[0] << " " << isThereBefore;
    }
  }
}

TEST_F(ToolboxWindowsTest, AWindowClosesWithWhatItShowsAndTheFingerMovesNothing) {
  Give(SAND_ID, 9);
  for (auto [type, subject] : std::vector<std::pair<Type, TileEntity*>>{
           {Type::Chest, chest.get()}, {Type::Furnace, furnace.get()}, {Type::Sign, sign.get()}}) {
    Open(type);
    const Vector2 place = Screen::MiddleOf(Top()[type == Type::Sign ? "Close" : "000"]);
    Screen::Down(place);
    // The entity goes while the finger is still down, so the later lift must not put sand into
    // something that no longer exists.
    Destroy(*subject);
    Frame();
    EXPECT_FALSE(ToolboxWnd::IsShowing());
    Screen::Up(place);
    EXPECT_EQ(Count(SAND_ID), 9);
  }
}

TEST_F(ToolboxWindowsTest, WindowsDemandWhatTheyShow) {
  EXPECT_THROW(toolbox.Chest()->Initialize(), InvalidOperationError);
  EXPECT_THROW(toolbox.Furnace()->Initialize(), InvalidOperationError);
  EXPECT_THROW(toolbox.Sign().Initialize(nullptr), InvalidOperationError);
}

// ---- Furnaces ----

TEST_F(ToolboxWindowsTest, AFurnaceOffersWhatFitsAndPreviewsTheResult) {
  Give(DIRT_ID);
  const SharedStack coal = Give(Coal, 2), ore = Give(IRON_ORE_ID, 2);
  Open(Type::Furnace);
  const Ui first = Top()["000"], result = Top()["Result"];
  // Dirt was given first, yet the ore is on the first button: the palette starts with what can be
  // smelted, and shows the coal once the fuel slot is selected.
  EXPECT_EQ(StackIn(first), ore);
  Tap(first);
  EXPECT_EQ(StackIn(result)->ItemId(), IRON_INGOT_ID);
  EXPECT_FLOAT_EQ(result["Icon"].GetWidget().Alpha(), 0.33f);
  EXPECT_NE(TextOf(Top()["Description"]["Text"]), "");
  Tap(result);
  EXPECT_EQ(Count(IRON_INGOT_ID), 0);

  Tap(Top()["Fuel"]);
  EXPECT_EQ(StackIn(first), coal);
  // The fuel slot is still selected, so the first tap on the source only selects it and the second
  // takes the ore back.
  Tap(Top()["Source"]);
  EXPECT_EQ(Count(IRON_ORE_ID), 1);  // only selected
  Tap(Top()["Source"]);
  EXPECT_EQ(Count(IRON_ORE_ID), 2);
  EXPECT_FALSE(StackIn(result));
  EXPECT_EQ(TextOf(Top()["Description"]["Text"]), "");
}

TEST_F(ToolboxWindowsTest, TheShuttersFollowTheFire) {
  furnace->SetItem(Slot::Source, New(IRON_ORE_ID, 9));
  furnace->SetItem(Slot::Fuel, New(Coal));
  Open(Type::Furnace);
  const Control<FireIcon> fire = Top()["Fire"];
  const Control<ProgressArrow> arrow = Top()["Arrow"];
  EXPECT_EQ(fire->Shutter() * arrow->Shutter(), Vector2(1));
  // 450 ticks fit 200 for each ingot: two are done and the third is at 50 of 200, which leaves
  // 0.75 of the arrow covered. The fire's shutter shows the burnt part of the coal's 1600 ticks,
  // about 0.28.
  for (int tick = 0; tick < 450; tick++) furnace->UpdateEntity(map());
  EXPECT_NEAR(fire->Shutter().y, 450 / 1600.0, 0.01);
  EXPECT_NEAR(arrow->Shutter().x, 0.75, 0.01);
  EXPECT_EQ(TextOf(Top()["Result"]["Count"]), "2");
  Tap(Top()["Result"]);
  EXPECT_EQ(Count(IRON_INGOT_ID), 2);
}

// ---- Crafting ----

TEST_F(ToolboxWindowsTest, ARecipeShowsWhatThePlayerHasAndNeeds) {
  const Recipe fence{false, CraftGroup::Block, {STONE_ID, 2}, {{SAND_ID, 3}, {DIRT_ID, 1}}};
  std::vector<ItemStack> missing;
  toolbox.Listen(toolbox.Craft()->CraftShortageRsources, [&](const std::vector<ItemStack>& list) { missing = list; });
  Give(SAND_ID, 4);
  for (int count : {64, 37}) Give(DIRT_ID, count);
  Open(Type::Craft);
  toolbox.Craft()->SetRecipesList({&fence});
  const Ui row = Top()["Recipes"]["000"], parts = Top()["Ingredients"];
  const auto shown = [&] {
    const auto isDark = [](const Ui& button) { return button.GetWidget().Tint() != Theme::White; };
    return fmt::format("{} {} owned:{} dark:{} {}", TextOf(parts["000"]["Count"]), TextOf(parts["001"]["Count"]),
                       TextOf(row["Count"]), isDark(row), isDark(Top()["Craft"]));
  };
  EXPECT_EQ(shown(), "4/3 99+/1 owned: dark:false false");
  Tap(parts["000"]);
  // One crafting has used 3 of the 4 sand and 1 of the 101 dirt and made two stones. The sand no
  // longer suffices, so row and button turn dark.
  EXPECT_EQ(shown(), "1/3 99+/1 owned:2 dark:true true");
  EXPECT_TRUE(missing.empty());
  Tap(Top()["Craft"]);
  ASSERT_EQ(missing.size(), 1);
  // Three sand are needed and one is there; the dirt suffices and is not listed.
  EXPECT_EQ(missing[0].StackSize(), 2);

  Tap(Top()["Tools"]);
  Tap(Top()["Craft"]);
  EXPECT_FALSE(toolbox.Craft()->SelectedRecipe());
  EXPECT_FALSE(row.IsShown() || parts["000"].IsShown());
  Open(Type::Craft);
  EXPECT_TRUE(Control<Toggle>(Top()["Blocks"])->IsOn());
}

// ---- Armour ----

TEST_F(ToolboxWindowsTest, ArmourIsSwappedEvenInAFullInventory) {
  int changes = 0;
  toolbox.Listen(toolbox.ArmorChanged, [&] { changes++; });
  Give(PUMPKIN_ID, 2);
  Give(IronHelmet);
  FillTheBag();
  const auto before = Census();
  Open(Type::Armor);
  // Wearing the helmet frees its slot, and the helmet returns there when a pumpkin takes its
  // place. The inventory is then full again, so the pumpkin has to go back onto the stack it came
  // from.
  Tap(Top()["001"]);
  EXPECT_EQ(StackIn(Top()["Helmet"])->ItemId(), IronHelmet);
  Tap(Top()["000"]);
  EXPECT_EQ(StackIn(Top()["Helmet"])->ItemId(), PUMPKIN_ID);
  EXPECT_EQ(Count(PUMPKIN_ID), 1);
  Tap(Top()["Helmet"]);
  EXPECT_EQ(Count(PUMPKIN_ID), 2);
  EXPECT_EQ(changes, 3);
  EXPECT_EQ(Census(), before);
}

// ---- Signs ----

TEST(SignWnd, BreaksLinesByCharacters) {
  const std::string line = "123456789012345";
  // A line holds 15 characters and a sign four lines. The break comes as soon as a line is full,
  // and a 16th character moves to the front of the next line, replacing the break typed there.
  // Characters count, not bytes: ten ä and five 木 are 35 bytes but fill one line. After four full
  // lines the 61st character is dropped.
  for (auto [typed, broken] : std::vector<std::pair<std::string, std::string>>{
           {"Home", "Home"},
           {line, line + "\n"},
           {line + "6", line + "\n6"},
           {"0" + line + "\nab", "012345678901234\n5ab"},
           {"ääääääääää木木木木木x", "ääääääääää木木木木木\nx"},
           {line + line + line + line + "x", line + "\n" + line + "\n" + line + "\n" + line}}) {
    EXPECT_EQ(SignWnd::BreakLines(typed), broken);
  }
}

TEST_F(ToolboxWindowsTest, ASignIsStoredByReturnAndCloseButNotByBack) {
  const auto write = [&](std::string_view text) {
    Open(Type::Sign);
    Frame();
    Screen::Type(text);
  };
  write("Lost");
  Screen::Press(Key::Escape);
  EXPECT_FALSE(ToolboxWnd::IsShowing());
  // Text reaches the sign while it is being typed, as checked below, yet leaving by Escape must
  // keep the former title.
  EXPECT_EQ(sign->Title(), "");

  write("123456789012345");
  for (int i = 0; i < 2; i++) Screen::Press(Key::Backspace);  // the break, and the 5
  sign->OwnerChunk()->WasChanged = false;
  Screen::Type("ab");
  EXPECT_EQ(sign->Title(), "12345678901234a\nb") << "the program may end before the window closes";
  EXPECT_TRUE(sign->OwnerChunk()->WasChanged);
  Screen::Press(Key::Return);
  EXPECT_EQ(sign->Title(), "12345678901234a\nb");

  write("Home");
  Tap(Top()["Close"]);
  EXPECT_EQ(sign->Title(), "Home");
  EXPECT_FALSE(Input::IsTyping());
}

TEST_F(ToolboxWindowsTest, EditingInTheMiddleOfASignGoesOnThere) {
  Open(Type::Sign);
  Frame();
  Screen::Type("ä23456789012345end");
  Screen::Press(Key::Home);
  Screen::Press(Key::Right);
  // The caret must keep its place after each new break; if it jumped to the end, b and c would
  // land behind "end".
  for (const char* letter : {"a", "b", "c"}) Screen::Type(letter);  // each moves the break
  Screen::Press(Key::Return);
  EXPECT_EQ(sign->Title(), "äabc23456789012\n345end");
}

TEST_F(ToolboxWindowsTest, ASignWhoseBreakWasDeletedIsStoredInLinesThatFit) {
  Open(Type::Sign);
  Frame();
  Screen::Type("123456789012345end");
  for (int i = 0; i < 3; i++) Screen::Press(Key::Left);
  // A deleted break must not return at once, or the second Backspace would delete it again instead
  // of the 5. The 17 characters left in one line are broken only for storing, after the 15th.
  for (int i = 0; i < 2; i++) Screen::Press(Key::Backspace);  // the break, and the 5
  Screen::Press(Key::Return);
  EXPECT_EQ(sign->Title(), "12345678901234e\nnd");
}

// ---- All of them ----

TEST_F(ToolboxWindowsTest, TwoFingersAtRandomNeitherMakeNorLoseItems) {
  std::mt19937 random(7);
  const auto below = [&](size_t count) { return int(random() % count); };
  const auto any = [&] {
    const int ids[] = {SAND_ID, IRON_ORE_ID, WOOD_ID, Coal, STICK_ID, PUMPKIN_ID, IronHelmet, GoldHelmet, WOOD_PICK_ID};
    const SharedStack stack = New(ids[below(std::size(ids))]);
    stack->SetStackSize(uint8_t(1 + below(size_t(stack->MaxStackSize()))));
    stack->DamageItem(int16_t(below(3)));
    return stack;
  };
  for (int i = 0; i < 22; i++) chest->SetItem(i, any());
  furnace->SetItem(Slot::Result, New(IRON_INGOT_ID, 30));
  auto before = Census();
  int moves = 0;
  toolbox.Listen(Bag().NotifyInventoryChanged, [&] { moves++; });

  std::optional<Vector2> fingers[2];
  for (int step = 0; step < 3000; step++) {
    if (step % 10 == 0) {  // a full inventory is where things get lost
      // The slots are filled behind the window's back, hence the sync, and the added items make a
      // new census necessary.
      for (SharedStack& slot : Bag().Contents()) slot = slot ? slot : any();
      toolbox.SyncWithInventory();
      before = Census();
    }
    if (!ToolboxWnd::IsShowing() || below(25) == 0) Open(std::array{Type::Chest, Type::Furnace, Type::Armor}[below(3)]);
    const int finger = below(2);
    // A finger that is down is lifted where it landed, even if another window has opened since.
    if (const std::optional<Vector2> place = std::exchange(fingers[finger], {})) {
      Screen::Up(*place, finger);
    } else {
      std::vector<ToolBtn*> slots = Top().Object().FindAllInChildren<ToolBtn>();
      std::erase_if(slots, [&](ToolBtn* slot) { return !slot->Stack() && below(8) > 0; });
      if (slots.empty()) continue;
      fingers[finger] = Screen::MiddleOf(UiOf(*slots[size_t(below(slots.size()))]));
      Screen::Down(*fingers[finger], finger);
    }
    Screen::RunFrames(below(40) == 0 ? 140 : below(3));
    ASSERT_EQ(Census(), before) << step;
  }
  for (int finger : {0, 1}) {
    if (fingers[finger]) Screen::Up(*fingers[finger], finger);
  }
  // An equal census would prove little if hardly anything had moved or nothing had ever dropped
  // from a full inventory.
  EXPECT_GT(moves, 200);
  EXPECT_FALSE(fallen.empty());
}

}  // namespace
