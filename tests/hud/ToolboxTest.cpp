/*
 * Works the toolbox with taps, long presses and drags and checks three things against each other:
 * the slots of the hot bar, the frame around the active one and the stack in the player's hand. A
 * tap raises Select, the fixture puts that stack into the hand, and the toolbox marks the slot it
 * came from. Changes made directly in the bag take the opposite way and are picked up during a
 * frame. One test builds its own camp, because it needs a creative game.
 */
#include "hud/ToolboxFixture.h"
#include "support/Allocations.h"

using namespace BlockSet;
using testing::ElementsAre;

namespace {

class ToolboxTest : public testing::Test, protected ToolboxCamp {
 protected:
  // Item ids from the first slot to the last, with 0 for an empty one.
  std::vector<int> HotBar() {
    std::vector<int> ids;
    for (ToolBtn* slot : toolbox.HotkeysItems()) ids.push_back(slot->Stack() ? slot->Stack()->ItemId() : 0);
    return ids;
  }
  // Unlike Give, this goes the way of a collected item, which may land in the hot bar and in the
  // hand.
  void PickUp(int id, int count = 1) { Bag().AddOrDrop(*New(id, count)); }
  Ui Hotkey(int index) { return UiOf(toolbox.GetHotkey(index)); }
};

// Stack 2 joins 1 in the next slot, but 4 goes to the front and moves 1, 2 and 3 on. Then 5 goes
// to the front as well and 3 drops out of the bar. Choosing 2 again, while it is in the bar,
// merely moves the frame to it.
TEST_F(ToolboxTest, ChosenStacksFillTheHotBarAndThenPushTheOthersOn) {
  for (int id = 1; id <= 5; id++) Give(id);
  Open(Type::Inventory);
  // Slot "020" is empty. Tapping it moves the frame to the first empty hotkey, which is 2 at
  // first; once the bar is full there is none, and the result is -1. The hand is empty in both
  // cases.
  for (auto [slot, hotBar, active] :
       std::vector<std::tuple<const char*, std::vector<int>, int>>{{"000", {1, 0, 0, 0}, 0},
                                                                   {"001", {1, 2, 0, 0}, 1},
                                                                   {"020", {1, 2, 0, 0}, 2},
                                                                   {"002", {1, 2, 3, 0}, 2},
                                                                   {"003", {4, 1, 2, 3}, 0},
                                                                   {"001", {4, 1, 2, 3}, 2},
                                                                   {"004", {5, 4, 1, 2}, 0},
                                                                   {"020", {5, 4, 1, 2}, -1}}) {
    Tap(Top()[slot]);
    EXPECT_EQ(HotBar(), hotBar) << slot;
    EXPECT_EQ(toolbox.ActiveHotkey(), active) << slot;
    EXPECT_EQ(Bag().CurrentItem(), active < 0 ? nullptr : toolbox.GetHotkey(active).Stack());
  }
}

TEST_F(ToolboxTest, TheSlotOfAChosenStackBlinksTwice) {
  Give(STONE_ID);
  Open(Type::Inventory);
  Tap(Top()["000"]);
  std::vector<int> alphas;
  // Takes the alpha before each frame, 40 times. Removing equal neighbours leaves the changes
  // alone, so two blinks read 0, 255, 0, 255 however long each phase lasts.
  for (int i = 0; i < 40; i++, Frame()) alphas.push_back(Hotkey(0).GetWidget().Tint().a);
  alphas.erase(std::unique(alphas.begin(), alphas.end()), alphas.end());
  EXPECT_THAT(alphas, ElementsAre(0, 255, 0, 255));
}

TEST_F(ToolboxTest, TheHandAndTheFrameFollowEachOther) {
  // With no slot active, the first thing picked up goes straight into the hand.
  toolbox.SetActiveHotkey(-1);
  PickUp(STONE_ID);
  EXPECT_EQ(Bag().CurrentItemIndex(), 0);
  // An empty slot can be active too; the frame moves there and the hand is emptied.
  Tap(Hotkey(2));
  EXPECT_FALSE(Bag().CurrentItem());
  EXPECT_EQ(toolbox.ActiveHotkey(), 2);

  const SharedStack sand = Hold(SAND_ID);  // without a word
  Frame();
  EXPECT_EQ(toolbox.ActiveHotkey(), 1);
  // Used up, the stack leaves the bag and the hand, but the frame stays where it was and does not
  // jump to another slot.
  sand->SetStackSize(0);
  Bag().CheckInventoryItems();
  EXPECT_EQ(toolbox.ActiveHotkey(), 1);
  EXPECT_EQ(Bag().CurrentItemIndex(), -1);
}

TEST_F(ToolboxTest, SlotsShowCountsAndWear) {
  ToolBtn& slot = toolbox.GetHotkey(0);
  // A single item shows no number, and the label stops at 99.
  for (auto [count, text] : std::map<int, std::string>{{1, ""}, {2, "2"}, {64, "64"}, {150, "99"}}) {
    slot.Init(New(STONE_ID, count));
    EXPECT_EQ(TextOf(UiOf(slot)["Count"]), text);
  }
  const SharedStack pick = New(IRON_PICK_ID);
  slot.Init(pick);
  EXPECT_FALSE(UiOf(slot)["Wear"].IsShown());
  // The percentages fall from row to row, because the same pick is worn down further each time.
  // They stand close to both sides of the limits: the colour changes between 52 and 48 and again
  // between 21 and 19.
  for (auto [percent, color] : std::vector<std::pair<int, Color>>{
           {52, Theme::Good}, {48, Theme::Accent}, {21, Theme::Accent}, {19, Theme::Danger}}) {
    // Takes off the difference between what is left now and what should be left.
    pick->DamageItem(int16_t(pick->ItemDurability() - pick->MaxDurability() * percent / 100));
    const Ui bar = UiOf(slot)["Left"];
    EXPECT_EQ(bar.GetWidget().Tint(), color) << percent;
    EXPECT_NEAR(Screen::AreaOf(bar).width / Screen::AreaOf(UiOf(slot)["Wear"]).width, float(percent) / 100, 0.04);
  }
}

// A set keeps equal places once, so it is as large as the list only if no two slabs share a top
// face. The check for more than one keeps a list with a single slab from passing.
TEST_F(ToolboxTest, EachKindOfSlabHasItsOwnPicture) {
  std::set<std::pair<float, float>> faces;
  const std::vector<ItemStack> slabs = ItemSet::Get(SLAB_ID).GetSubItems();
  for (const ItemStack& slab : slabs) {
    toolbox.GetHotkey(0).Init(slab.Copy());
    const Rectangle face = Control<ItemIcon>(Hotkey(0)["Icon"])->Face(CubeFace::Top);
    faces.emplace(face.x, face.y);
  }
  EXPECT_GT(slabs.size(), 1);
  EXPECT_EQ(faces.size(), slabs.size());
}

TEST_F(ToolboxTest, ALongPressIsNoClickAndADragCallsItOff) {
  PickUp(STONE_ID);
  std::vector<std::string> heard;
  toolbox.Listen(toolbox.LongPress, [&](const SharedStack&) { heard.push_back("long"); });
  toolbox.Listen(toolbox.Select, [&](const SharedStack&, bool) { heard.push_back("select"); });
  // 1.8 seconds are still a click and 2.3 a long press, which then raises no click on release. The
  // drag afterwards raises neither, though it lasts 2.5 seconds.
  Rest(Hotkey(0), 1.8f);
  Rest(Hotkey(0), 2.3f);
  const Vector2 place = Screen::MiddleOf(Hotkey(0));
  Screen::Down(place);
  Screen::Move(place + Vector2(0, 100));
  Screen::RunFrames(150);
  Screen::Up(place + Vector2(0, 100));
  Tap(Hotkey(0));
  EXPECT_THAT(heard, ElementsAre("select", "long", "select"));
}

// After a long press the click that follows has to be swallowed. If the touch ends in another way,
// that click never comes, and the mark must not be left to swallow the next real tap.
TEST_F(ToolboxTest, ALongPressThatEndsWithoutAClickCostsNoLaterTap) {
  PickUp(STONE_ID);
  int taps = 0;
  // Counts taps in the hot bar, as true adds 1.
  toolbox.Listen(toolbox.Select, [&](const SharedStack&, bool isHotkey) { taps += isHotkey; });
  const Vector2 place = Screen::MiddleOf(Hotkey(0)), aside = place + Vector2(0, 100);
  for (const bool slidesOff : {true, false}) {
    Screen::Down(place);
    Screen::RunFrames(150);
    slidesOff ? Screen::Move(aside) : toolbox.SetEnabled(false);
    Screen::Up(slidesOff ? aside : place);
    toolbox.SetEnabled(true);
    Tap(Hotkey(0));
    EXPECT_EQ(std::exchange(taps, 0), 1) << (slidesOff ? "The finger slid off" : "The slot was hidden");
  }
}

// The content of a slot may change under the finger. The touch stays valid when the same item has
// merely become fewer, whether in the same stack or in a copy. More of it, another item or a
// filled empty slot calls the touch off, so that the player does not use something unseen.
TEST_F(ToolboxTest, ATouchReachesOnlyWhatItBeganOn) {
  ToolBtn& slot = ToolBtn::Make(Ui(Interface::Root()).Layers("Middle").FullScreen(), "Slot", 72);
  const Vector2 place = Screen::MiddleOf(UiOf(slot).At(Side::Middle));
  std::string heard;
  toolbox.Listen(slot.Clicked, [&](ToolBtn&) { heard += "click "; });
  toolbox.Listen(slot.LongPress, [&](ToolBtn&) { heard += "long "; });
  const SharedStack arrows = New(ArrowId, 9);
  struct Case {
    const char* what;
    SharedStack before, after;
    const char *heard, *heardOfLong;
  };
  for (const Case& test : std::vector<Case>{{"One was shot", arrows, arrows, "click ", "long "},
                                            {"One was shot, of a copy", arrows, New(ArrowId, 8), "click ", "long "},
                                            {"All were shot", arrows, nullptr, "click ", ""},
                                            {"More arrows", arrows, New(ArrowId, 64), "", ""},
                                            {"Something else", arrows, New(SAND_ID, 8), "", ""},
                                            {"Into an empty slot", nullptr, New(SAND_ID), "", ""}}) {
    for (const bool isLong : {false, true}) {
      slot.Init(test.before);
      Screen::Down(place);
      // The first stack shrinks while the slot still shows it. The sand below also has a size of
      // 8, so it is the item and not the count that tells them apart.
      arrows->SetStackSize(8);
      slot.Init(test.after);
      Screen::RunFrames(isLong ? 150 : 1);
      Screen::Up(place);
      EXPECT_EQ(std::exchange(heard, ""), isLong ? test.heardOfLong : test.heard) << test.what;
      // A touch that was called off must not cost the next one its click.
      Tap(UiOf(slot));
      EXPECT_EQ(std::exchange(heard, ""), "click ");
      // The stack is shared by several rows and both kinds of press, so it is restored for the
      // next turn.
      arrows->SetStackSize(9);
    }
  }
}

TEST_F(ToolboxTest, WhileDisabledItHearsNothingAndItsWindowWaits) {
  PickUp(STONE_ID);
  Open(Type::Inventory);
  // Measured first, while the slot is still shown.
  const Vector2 place = Screen::MiddleOf(Hotkey(0));
  toolbox.SetEnabled(false);
  Screen::Down(place);
  Screen::Up(place);
  EXPECT_FALSE(Bag().CurrentItem());
  // The window is not closed but hidden, and it comes back by itself when the toolbox is enabled.
  EXPECT_FALSE(Window::Top());
  toolbox.SetEnabled(true);
  EXPECT_EQ(Window::Top(), &toolbox.Inventory());
}

TEST_F(ToolboxTest, TheHotBarStandsInItsSpanAndTellsItsTop) {
  float top = 0;
  toolbox.Listen(toolbox.Initialized, [&](float pixels) { top = pixels; });
  // A span of 500 that starts 80 from the left edge has its middle at 330. The listener is added
  // first, since this call raises the event with the upper edge in pixels.
  toolbox.Reposition(500, 80);
  const Ui strip(toolbox.Hotkeys().Object());
  const Rectangle area = Screen::AreaOf(strip);
  EXPECT_NEAR(Screen::MiddleOf(strip).x, Screen::AreaOf(Ui(toolbox.Object())).x + 80 + 250, 0.5);
  EXPECT_NEAR(top, Interface::ToPixels({0, area.y + area.height}).y, 0.5);
}

TEST_F(ToolboxTest, NothingIsAllocatedForSlotsThatStay) {
  // Four stacks fill the four slots, and the frames after the tap let its effects run out before
  // anything is counted.
  for (int id = 1; id <= 4; id++) PickUp(id, 10);
  Tap(Hotkey(1));
  Screen::RunFrames(30);
  EXPECT_EQ(CountAllocations([&] {
              toolbox.SyncWithInventory();
              toolbox.OnLateFrame();
            }),
            0);
}

TEST(CreativeToolbox, HasAFullPaletteAndNothingElse) {
  ToolboxCamp camp(GameType::Creative);
  bool isThrown = false;
  camp.toolbox.Listen(camp.toolbox.LongPress, [&](const SharedStack&) { isThrown = true; });
  camp.Open(Toolbox::WindowType::Inventory);
  const std::vector<ToolBtn*>& slots = camp.toolbox.Inventory().Palette().ToolButtons();
  // The palette shows as many slots as the bag has filled from its start, without a gap.
  EXPECT_EQ(int(slots.size()), camp.Bag().GetFirstEmptyStackIndex());
  for (ToolBtn* slot : slots) EXPECT_TRUE(slot->Stack());
  EXPECT_FALSE(camp.toolbox.Craft());
  EXPECT_FALSE(camp.Top().Object().FindBelow("Armor"));
  // Long enough for a long press elsewhere, but in creative it raises none and the release still
  // chooses the stack.
  camp.Rest(camp.UiOf(*slots[10]), 2.5f);
  EXPECT_FALSE(isThrown);
  EXPECT_EQ(camp.Bag().CurrentItem(), slots[10]->Stack());
}

}  // namespace
