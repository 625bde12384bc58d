/*
 * Plays fingers, keys and the wheel against real controls in a shown window and compares the
 * events that come out. Hear writes each raise into `heard`, so most tests act, then compare that
 * list and clear it between cases. Points for Down, Move and Up are measured from the middle of
 * the screen with y upwards, so {0, 0} hits whatever stands at Side::Middle. Time passes by
 * RunFrames, which matters where taps, glides and springs are told apart by frames.
 */
#include "engine/interface/InterfaceDrawing.h"
#include "engine/interface/WidgetPainter.h"
#include "support/Allocations.h"
#include "ui/UITextureMakeRoll.h"
#include "ui/UiFixture.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using ControlsTest = UiFixture;

TEST_F(ControlsTest, AReleaseAlwaysReachesWhatWasPressedButAClickDoesNot) {
  const Control<UIButtonAdv> button = ui.Button("Button", {}).Size({200, 80}).At(Side::Middle);
  BlankWindow& cover = Window::Make<BlankWindow>();
  Hear(button->Pressed, "pressed");
  Hear(button->Clicked, "clicked");
  // The button is 200 wide, so x 90 is still on it and 110 is not. A second finger does not spoil
  // the first one's click. The case that disables the button has to stay last: the loop shows the
  // button and hides the cover again, but never makes the button usable.
  const std::vector<std::pair<std::function<void()>, bool>> cases = {
      {[] { Move({90, 0}); }, true},   {[] { Move({110, 0}); }, false}, {[] { Down({5, 5}, 1), Up({5, 5}, 1); }, true},
      {[&] { button.Hide(); }, false}, {[&] { cover.Show(); }, false},  {[&] { button.SetUsable(false); }, false},
  };
  for (const auto& [meanwhile, clicks] : cases) {
    heard.clear();
    Down({0, 0});
    meanwhile();
    Up({0, 0});
    // Both halves of the press are due in each case, even if the button was hidden or covered in
    // between, so that nobody waits for a release for good.
    std::vector<std::string> expected{"pressed true", "pressed false"};
    if (clicks) expected.push_back("clicked");
    EXPECT_EQ(heard, expected);
    button.Show();
    cover.Hide();
  }
  heard.clear();
  Click(button);
  // Neither a finger nor a key gets through to a disabled button.
  button->ClickByKey();
  EXPECT_THAT(heard, IsEmpty()) << "It is disabled";
}

TEST_F(ControlsTest, TheSecondTapOfTwoIsForWhatTheFirstWasOnOrForNothing) {
  BlankWindow& other = Window::Make<BlankWindow>();
  // Both buttons cover the same place, so a careless double tap on Open would land on Close.
  ui.Button("Open", {}, [&] { other.Show(); }).Size({400, 80}).At(Side::Middle);
  other.ui.Button("Close", {}, [&] { other.Hide(); }).Size({400, 80}).At(Side::Middle);
  struct Case {
    std::vector<float> taps;  // places
    int pause;                // frames after each
    bool isOpen;
  };
  // A second tap is dropped while it is both near the first and soon after it: 50 units and 15
  // frames are dropped, 20 frames or 70 units are not. Further taps are dropped too, but not
  // without end: the sixth in a row closes the window.
  for (const auto& [taps, pause, isOpen] : std::vector<Case>{{{0}, 6, true},
                                                             {{0, 50}, 6, true},
                                                             {{0, 50}, 15, true},
                                                             {{0, 0, 50, 0, 0}, 6, true},
                                                             {{0, 0, 50, 0, 0, 0}, 6, false},  // impatient
                                                             {{0, 50}, 20, false},
                                                             {{0, 70}, 6, false}}) {  // aimed at
    for (const float x : taps) {
      Down({x, 0});
      Up({x, 0});
      RunFrames(pause);
    }
    EXPECT_EQ(other.IsShown(), isOpen) << taps.size() << " taps, " << pause;
    other.Hide();
    // Long enough for the next case's first tap not to count as the second of this one; 20 frames
    // is the pause that the table shows to suffice.
    RunFrames(20);
  }
}

TEST_F(ControlsTest, TheBackKeyTakesOneStepAPress) {
  Hear(Window::BackInScene(), "scene");
  Window::Make<BlankWindow>(Window::Role::Behind).Show();
  BlankWindow& second = Window::Make<BlankWindow>();
  const Control<PopupList> popup = second.ui.Popup("Popup");
  popup->SetItems({Verbatim("a")});
  second.Show();
  // Showing it twice must not cost a second press to close it.
  second.Show();
  Click(popup);
  ASSERT_TRUE(popup->IsOpen());
  // The first press closes the popup and leaves its window on top, the second hides that window,
  // the third hides the fixture's. The one with Role::Behind never counts as the top, so nothing
  // is left.
  for (Window* top : std::vector<Window*>{&second, &window, nullptr}) {
    Press(Key::Escape);
    EXPECT_EQ(Window::Top(), top);
  }
  EXPECT_THAT(heard, IsEmpty());
  // With no window on top, the key goes to the scene.
  Press(Key::Escape);
  EXPECT_THAT(heard, ElementsAre("scene"));
}

TEST_F(ControlsTest, AWindowListensWhileItIsShown) {
  Event<> event;
  int count = 0;
  // A hide ends this subscription and the next show does not renew it: of the two raises, the one
  // after showing again is not counted.
  window.ListenWhileShown(event, [&] { count++; });
  event.Raise();
  window.Hide();
  window.Show();
  event.Raise();
  EXPECT_EQ(count, 1);
}

TEST_F(ControlsTest, APopupOpensUpwardsAtTheBottomAndATouchOutsideOnlyClosesIt) {
  const Control<UIButtonAdv> button = ui.Slot("Button", 80).At(Side::TopLeft);
  const Control<PopupList> popup = ui.Popup("Choice").At(Side::Bottom);
  // The last item is the chosen one, so the list opens near its end and picking item 28 is a
  // change.
  popup->SetItems(std::vector<Caption>(30, Verbatim("a")), 29);
  Hear(button->Clicked, "clicked");
  Hear(popup->Changed, "changed");
  Click(popup);
  const Rectangle list = AreaOf(Ui(window.Object())["Items"]);
  // The window's area is 688 high, from -344 to 344. The list starts 80 above the bottom, over the
  // popup itself, and uses all the height up to the top.
  EXPECT_FLOAT_EQ(list.y, -264);
  EXPECT_FLOAT_EQ(list.y + list.height, 344);
  // This touch closes the list and does nothing else, although a button lies under it.
  Click(button);
  EXPECT_FALSE(popup->IsOpen());
  EXPECT_THAT(heard, IsEmpty());
  Down(MiddleOf(button));  // at once: it was in sight all the time
  Up(MiddleOf(button));
  Click(popup);
  Click(Ui(window.Object())["28"]);
  EXPECT_THAT(heard, ElementsAre("clicked", "changed 28"));
}

TEST_F(ControlsTest, ExactlyOneTabIsOnAndSlidersKeepToTheirSteps) {
  const Ui column = ui.Column("Column").Width(448);
  const Control<Toggle> first = column.Tab("First", "coin", {}), second = column.Tab("Second", "coin", {});
  const Control<Slider> slider = column.Slider("Slider");
  // Five steps are the values 0, 0.25, 0.5, 0.75 and 1.
  slider->SetSteps(5);
  Hear(first->Changed, "first");
  Hear(second->Changed, "second");
  Hear(slider->Changed, "slider");
  // The first tab is on from the beginning, so this click changes nothing and is not heard.
  Click(first);
  Click(second);
  const float y = MiddleOf(slider).y;
  // On a width of 448, x 10 is 0.52 of the way and x 30 is 0.57: both round to 0.5, which is told
  // once. x 90 is 0.70 and becomes 0.75.
  Down({10, y});
  Move({30, y});
  Move({90, y});
  // The finger is far off the slider by now, yet the slider still follows it and stops at its end.
  Up({600, 0});
  EXPECT_THAT(heard, ElementsAre("first false", "second true", "slider 0.5", "slider 0.75", "slider 1"));
}

TEST_F(ControlsTest, FieldsEditBySigns) {
  const Ui column = ui.Column("Column");
  const Control<InputField> field = column.Field("Field"), next = column.Field("Next");
  field->SetLimit(5);
  Hear(field->Submitted, "submitted");
  Click(field);
  // The limit counts signs, not bytes: five of them fit, and xyz is dropped.
  Type("aя漢字üxyz");
  EXPECT_EQ(field->Text(), "aя漢字ü");
  // Left and Backspace remove 字, Backspace at the start does nothing, Right and Delete remove я,
  // leaving a漢ü with the caret after a. The key W writes nothing, as text arrives by Type alone.
  for (Key key : {Key::Left, Key::Backspace, Key::Home, Key::Backspace, Key::Right, Key::Delete, Key::W, Key::Return})
    Press(key);
  // The field keeps the key to itself, so nothing else reacts to the same press. Typing goes on
  // after it.
  EXPECT_FALSE(Input::WentDown(Key::Return));
  Type("b");
  EXPECT_EQ(field->Text(), "ab漢ü");
  EXPECT_THAT(heard, ElementsAre("submitted"));

  field->SetPassword(true);
  RunFrames();
  // The label shows a bullet of three bytes for each of the four signs, so byte 9 is the place
  // before the last one. A touch there must set the caret by signs of the hidden text, not by its
  // bytes.
  const Vector2 beforeLast = field->GetLabel().Object().ToWorld({field->GetLabel().PlaceOf(9), 0});
  Down(beforeLast);
  Up(beforeLast);
  Type("!");
  EXPECT_EQ(field->Text(), "ab漢!ü");
  EXPECT_EQ(field->GetLabel().Text(), "•••••");

  int changes = 0;
  // The listener sets the text from within the event. SetText must not raise Changed again, or
  // this would never end.
  next->Listen(next->Changed, [&](const std::string& text) { changes++, next->SetText(text + "."); });
  // Tab moves the typing from the first field to the next.
  Press(Key::Tab);
  Type("c");
  EXPECT_EQ(next->Text(), "c.");
  EXPECT_EQ(changes, 1);
  // Destroying the field that has the keyboard also ends the typing.
  window.Object().Destroy();
  EXPECT_FALSE(Input::IsTyping());
}

TEST_F(ControlsTest, PooledRowsForgetWhoListened) {
  const Ui list = ui.Column("List");
  RowPool<ListItem> rows([list](std::string name) -> ListItem& { return *list.Item(name); });
  rows.Get().OnClick([&](ListItem&) { heard.push_back("old"); });
  // The row goes back with its listener still attached; the next one to get it must not inherit
  // that.
  rows.PutAllBack();
  ListItem& row = rows.Get();
  row.SetValue(7);
  row.OnClick([&](ListItem& clicked) { heard.push_back(std::to_string(*clicked.GetValue<int>())); });
  Click(list["000"]);
  EXPECT_THAT(heard, ElementsAre("7"));
  EXPECT_EQ(row.GetValue(), nullptr);
}

TEST_F(ControlsTest, FiveQuickTapsRollAPicture) {
  const Control<UITextureMakeRoll> logo = ui.Icon("Logo", "coin").Add<UITextureMakeRoll>();
  // Four taps, a pause of 31 frames that makes the count start anew, then four more. Without the
  // restart the fifth tap would already roll the picture.
  for (int pause : {0, 0, 0, 31, 0, 0, 0, 0}) {
    Click(logo);
    RunFrames(pause);
    EXPECT_FALSE(logo->IsRolling());
  }
  Click(logo);
  EXPECT_TRUE(logo->IsRolling());
  // The roll has ended by then, and exactly at no rotation, so that repeated rolls do not leave it
  // askew.
  RunFrames(62);
  EXPECT_EQ(logo.Object().LocalRotation(), Quaternion(1, 0, 0, 0));
}

// ---- Lists ----

class ListTest : public UiFixture {
 protected:
  // The list is a member with an initialiser, so it exists before this body fills it with more
  // rows than its height can show.
  ListTest() {
    for (int i = 0; i < 256; i++) {
      const Ui cell = list.Slot(std::to_string(i), 80, [this] { heard.push_back("clicked"); });
      cell.Icon("Icon", "coin");
      cell.Line("Count", Verbatim(i)).At(Side::BottomRight);
    }
    RunFrames(10);
  }

  // Drags from the middle by `step` units a move, upwards if positive, and lets go at the last
  // place: Pull(20, 10) covers 200 units.
  static void Pull(float step, int frames) {
    Down({0, 0});
    for (int i = 1; i <= frames; i++) Move({0, step * float(i)});
    Up({0, step * float(frames)});
  }

  Control<UIScrollViewAdv> list = ui.ScrollCells("List", {80, 80}, 5).Size({480, 448});
};

TEST_F(ListTest, ADragOverAButtonScrollsGlidesAndDoesNotClick) {
  Hear(list->MovedTop, "up");
  Pull(20, 10);
  const float letGo = list->Offset();
  EXPECT_GE(letGo, 200);
  RunFrames(5);
  // Nothing touches the list in these frames, so the way beyond letGo is the glide.
  EXPECT_GT(list->Offset(), letGo + 30);
  Down({0, 0});  // catches it
  const float caught = list->Offset();
  Up({0, 0});
  RunFrames(30);
  EXPECT_EQ(list->Offset(), caught);
  // Neither the drag nor the touch that caught the glide may click the button below it.
  EXPECT_THAT(heard, testing::AllOf(Contains("up"), testing::Not(Contains("clicked"))));
}

TEST_F(ListTest, ARestlessThumbClicks) {
  // A finger may wander a little and still click. In a list that scrolls, the limit lies between
  // 15 and 17 units.
  for (const auto& [way, clicks] : {std::pair(15.0f, 1), {17.0f, 0}}) {
    Pull(way, 1);
    // The exchange empties `heard` for the next round while its old content is counted.
    EXPECT_EQ(std::ranges::count(std::exchange(heard, {}), "clicked"), clicks) << way;
    RunFrames(60);
  }
}

TEST_F(ListTest, AStrokeClicksNothingThoughAllIsInSight) {
  const Ui rows = window.ui.ScrollColumn("Short").Size({400, 300}).At(Side::Middle);
  rows.RowButton("Row", {}, {}, [this] { heard.push_back("clicked"); }).Height(200);
  // The row fits into the view, so no scrolling could take the touch away; a longer stroke,
  // between 35 and 45 units, has to end the click by itself.
  for (const auto& [way, clicks] : {std::pair(35.0f, 1), {45.0f, 0}}) {
    Pull(way, 1);
    EXPECT_EQ(std::ranges::count(std::exchange(heard, {}), "clicked"), clicks) << way;
  }
}

TEST_F(ListTest, EndsAreToldAndSpringBack) {
  Hear(list->TopReached, "top");
  Hear(list->BottomReached, "bottom");
  Pull(-20, 5);
  // Pulled down at the top, the list goes past its end, which makes the offset negative.
  EXPECT_LT(list->Offset(), -10);
  RunFrames(8);
  Pull(0, 1);  // a touch only stops it
  RunFrames(60);
  EXPECT_EQ(list->Offset(), 0);
  // Each holds for an empty list as well, so Contains is needed beside it. Together they also show
  // that the touch on the moving list clicked nothing.
  EXPECT_THAT(heard, testing::AllOf(Contains("top"), testing::Each("top")));

  heard.clear();
  list->Bar().SetValue(1);
  // The wheel acts on what is under the mouse. This point is in screen pixels, and is the middle
  // of 1280 x 720.
  Input::SimulateMouseMove({640, 360});
  Input::SimulateWheel(-1);
  RunFrames(2);
  // Arriving at the end is told after a few frames, not at once, and then a single time.
  EXPECT_THAT(heard, IsEmpty());
  RunFrames(2);
  EXPECT_THAT(heard, ElementsAre("bottom"));
  // The same touch as before, but now the list is at rest, so it clicks.
  Pull(0, 1);
  EXPECT_THAT(heard, Contains("clicked"));

  // Without cells there is nothing to scroll, so the old offset must not remain.
  list.Clear();
  RunFrames();
  EXPECT_EQ(list->Offset(), 0);
}

TEST_F(ListTest, ASteadyOrGlidingFrameAllocatesNothingAndNeedsFewDrawCalls) {
  const auto frame = [] {
    RunFrames();
    return InterfaceDrawing::Collect().BatchCount();
  };
  // Visits the end, the middle and the start first, so that buffers have reached their size before
  // allocations are counted.
  for (float position : {1.0f, 0.5f, 0.0f}) {  // buffers grow
    list->SetPosition(position);
    EXPECT_LE(frame(), 3u);
  }
  EXPECT_EQ(CountAllocations(frame), 0);
  Pull(20, 5);
  // One frame of the glide may still allocate; from the next one on, it must not.
  frame();
  EXPECT_EQ(CountAllocations(frame), 0);
}

}  // namespace
