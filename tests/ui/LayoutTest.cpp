/*
 * Builds small pieces of interface and checks where they end up, how captions fit and which faults
 * WindowFaults finds. A rectangle is its lower left corner and its size, measured from the middle
 * with y upwards, on a screen of 1280 x 720. Places are settled by a layout pass, so tests call
 * Interface::Layout or run frames before they read them. The second half covers widgets placed by
 * tables, docking and anchors instead of by rows and columns.
 */
#include "support/WindowFaults.h"
#include "ui/DockUI.h"
#include "ui/UITablePositioned.h"
#include "ui/UiFixture.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

using LayoutTest = UiFixture;

TEST_F(LayoutTest, RowsShareWhatIsLeftAndCloseTheGapOfWhatIsHidden) {
  // Of 424 units the fixed image takes 100 and two gaps of 12 take 24. The remaining 300 are
  // shared 1 to 2, as 100 and 200.
  const Ui row = ui.Row("Row").Size({424, 100});
  const Ui fixed = row.Image("Fixed").Size({100, 20}), one = row.Image("One").Flex(), two = row.Image("Two").Flex(2);
  EXPECT_EQ(AreaOf(fixed), (Rectangle{-212, -10, 100, 20}));
  EXPECT_EQ(AreaOf(one), (Rectangle{-100, -50, 100, 100}));
  EXPECT_EQ(AreaOf(two), (Rectangle{12, -50, 200, 100}));
  // A minimum goes before the shares: 300 - 160 leaves 140 for the other.
  one.Least({160, 0});
  EXPECT_EQ(AreaOf(two).width, 140);
  // With the image its gap goes too: 424 - 100 - 12 = 312.
  one.Hide();
  EXPECT_EQ(AreaOf(two), (Rectangle{-100, -50, 312, 100}));
  fixed.MoveToEnd();
  EXPECT_EQ(AreaOf(two).x, -212);
}

TEST_F(LayoutTest, ACardGrowsThenItsListGivesWayThenItScrolls) {
  const Control<UIScrollViewAdv> card = ui.Card();
  const Control<UIScrollViewAdv> list = card.ScrollColumn("List");
  const Ui content = list.Image("Content").Height(100), below = card.Image("Below").Height(200);
  // The content needs less than this, so the card keeps to its smallest size.
  EXPECT_EQ(AreaOf(card), (Rectangle{-320, -180, 640, 360}));

  content.Height(2000);
  Interface::SetSafeInsets({.top = 100});
  // Of the 688 units of height the inset takes 100. The card fills the other 588, and the list
  // inside gives way.
  EXPECT_EQ(AreaOf(card), (Rectangle{-320, -344, 640, 588}));
  EXPECT_TRUE(list->Scrolls());
  EXPECT_FALSE(card->Scrolls());

  // What stands below the list is now higher than the card by itself, so shrinking the list no
  // longer helps.
  below.Height(700);
  Interface::Layout();
  EXPECT_TRUE(card->Scrolls());
}

TEST_F(LayoutTest, CellsFillLinesFromTheOriginAndSkipWhatIsHidden) {
  // Three columns of 100 with two gaps of 10 need 320 of the 330; a fourth would need 430.
  const Control<CellGrid> grid = ui.Cells("Grid", {100, 50}).Gap(10).Width(330);
  std::vector<Ui> cells;
  for (int i = 0; i < 5; i++) cells.push_back(grid.Image("Cell"));
  cells[1].Hide();
  Interface::Layout();
  EXPECT_EQ(grid->Columns(), 3);
  // The hidden cell takes no place, so the cell with index 2 moves into the second column. Index 4
  // begins the next line, 50 + 10 further down.
  for (auto [index, x, y] : {std::tuple(0, 0, 0), {2, 110, 0}, {3, 220, 0}, {4, 0, -60}}) {
    EXPECT_EQ(cells[index].Object().LocalPosition(), Vector3(x, y, 0)) << index;
  }
}

TEST_F(LayoutTest, CaptionsShrinkThenTakeTwoLinesThenAreCut) {
  const Control<UILabelAdvanced> label = ui.Button("Button", {}).Width(220)["Caption"];
  for (auto [text, lines, isSmaller, isCut] :
       {std::tuple("Play", 1, false, false),
        {"Play with a friend", 1, true, false},
        {"Play with all of your friends", 2, true, false},
        {"Play with all of your friends, and with all of theirs too", 2, true, true}}) {
    label.Set(Verbatim(text));
    Interface::Layout();
    EXPECT_EQ(label->LineCount(), lines) << text;
    // The text's height divided by its lines shows whether the letters were shrunk.
    EXPECT_EQ(label->TextSize().y / lines < Theme::ButtonText, isSmaller) << text;
    EXPECT_EQ(label->IsCut(), isCut) << text;
    // The button is 220 wide and keeps 12 free on each side. The 0.1 allows for rounding.
    EXPECT_LE(label->TextSize().x, 196.1f) << text;
  }
}

TEST_F(LayoutTest, KoreanBreaksAtBlanksAndNoLineBeginsWithAFullStop) {
  // PlaceOf counts bytes, so first.size() is where the second part begins. In the other pair the
  // full stop may not begin a line, so the sign before it moves down as well.
  for (auto [first, second] : {std::pair<std::string, std::string>("한국 ", "게임을"), {"中文中", "文。"}}) {
    const Control<UILabelAdvanced> label = ui.Text("Text", Verbatim(first + second)).Width(94);
    Interface::Layout();
    EXPECT_EQ(label->LineCount(), 2) << second;
    // The same x as the very first sign means that a new line begins here.
    EXPECT_EQ(label->PlaceOf(first.size()).x, label->PlaceOf(0).x) << second;
  }
}

TEST_F(LayoutTest, TermsFollowTheLanguageAndArgumentsAreData) {
  // Marks in the pattern are obeyed and vanish from the text, while [x] is no mark and stays. An
  // argument is put in as plain text: its brackets and its {0} are neither obeyed nor filled in.
  const Control<UILabelAdvanced> label =
      ui.Text("Text", Marked("[ff0000]{0}[-] [{1}] {2} [x]", Term("Common_YES"), "00ff00", "[u]{0}[-]"));
  EXPECT_EQ(label->Text(), "Yes [00ff00] [u]{0}[-] [x]");
  LanguageWrapper::SwitchLanguage("de");
  // The label was not set again: it keeps the term, not the word, and looks it up in the new
  // language.
  EXPECT_EQ(label->Text(), "Ja [00ff00] [u]{0}[-] [x]");
  // A control sign is dropped, and the brackets remain text here too.
  EXPECT_EQ(Verbatim("\x03[u]").Text(), "[u]");
  // Very long text is cut, so that a label never has to lay out a million signs.
  EXPECT_LT(Verbatim(std::string(1000000, 'a')).Text().size(), 5000u);
}

TEST_F(LayoutTest, EachKindOfFaultIsFound) {
  // Each builder puts one fault into an empty window, and the words before it must appear in what
  // is found.
  const std::vector<std::pair<const char*, void (*)(Ui)>> cases = {
      {"raw key", [](Ui at) { at.Text("A", Term("No_SuchKey")); }},
      {"placeholder", [](Ui at) { at.Text("A", Term("Store_RESTORE_PURCHASES_DIALOG")); }},
      {"is cut", [](Ui at) { at.Line("A", Term("EmailForFeedback")).Width(100); }},
      {"lacks U+0E01", [](Ui at) { at.Text("A", Verbatim("ก")); }},
      {"sticks out",
       [](Ui at) {
         at.Row("A").Size({100, 20}).Text("B", Term("EmailForFeedback"));
       }},
      {"is only 50 x 50", [](Ui at) { at.Slot("A", 50); }},
      {"overlaps",
       [](Ui at) {
         at.Slot("A", 60), at.Slot("B", 60).At(Side::Middle, {50, 0});
       }},
      {"leaves the safe area",
       [](Ui at) {
         // The area given to a window ends 16 units below the screen's edge, (720 - 688) / 2, so
         // 20 upwards is too far.
         at.Slot("A", 60).At(Side::Top, {0, 20});
       }},
  };
  for (const auto& [fault, build] : cases) {
    ui.Clear();
    // Also shows that Clear has removed the fault of the case before.
    EXPECT_THAT(WindowFaults::Find(window), testing::IsEmpty());
    build(ui);
    EXPECT_THAT(WindowFaults::Find(window), Contains(HasSubstr(fault)));
  }
}

// ---- Without stacks ----

Widget& AddWidget(SceneObject& parent, std::string name, Vector2 size, Vector2 pivot = Vector2(0.5f)) {
  Widget& widget = SceneObject::Create(std::move(name), &parent).Add<Widget>(size);
  widget.SetPivot(pivot);
  return widget;
}

TEST_F(LayoutTest, TablesPlaceCellsOfAnySize) {
  using Table = UITablePositioned;
  struct Case {
    void (*set)(Table&);
    Vector2 b, a;  // their upper left corners
  };
  // B is 20 high and A is 40, and the padding of 5 counts twice. Sorted in one column, A starts at
  // -10 and B at -10 - 40 - 10 = -60. Bottom lifts all by the table's height, 10 + 20 + 10 + 40 =
  // 80, and Center moves all left by half the width, (100 + 50) / 2 = 75.
  for (const Case& test : std::vector<Case>{
           {[](Table&) {}, {0, -20}, {100, -10}},
           {[](Table& t) { t.columns = 1; }, {0, -10}, {0, -40}},
           {[](Table& t) { t.columns = 1, t.sorted = true; }, {0, -60}, {0, -10}},
           {[](Table& t) { t.columns = 1, t.direction = Table::Direction::Up; }, {0, 10}, {0, 60}},
           {[](Table& t) { t.columns = 1, t.VectivalPivotPosition = Table::VerticalPivotPosition::Bottom; },
            {0, 70},
            {0, 40}},
           {[](Table& t) { t.pivotPosition = Table::PivotPosition::Center; }, {-75, -20}, {25, -10}},
       }) {
    SceneObject& object = SceneObject::Create("Table", &Interface::Root());
    // With the pivot in the upper left corner, the local position is the corner that the case
    // names.
    Widget& b = AddWidget(object, "B", {100, 20}, {0, 1});
    // Large enough to push the others far away if inactive children were counted.
    AddWidget(object, "Hidden", {500, 500}).Object().SetActive(false);
    Widget& a = AddWidget(object, "A", {50, 40}, {0, 1});
    Table& table = object.Add<Table>();
    table.padding = {0, 5};
    test.set(table);
    int layouts = 0;
    table.onReposition = [&] { layouts++; };
    table.Reposition();
    // Reposition only asks for a layout; the work and the callback come with the next frames.
    EXPECT_EQ(layouts, 0);
    RunFrames();
    EXPECT_EQ(layouts, 2);
    EXPECT_EQ(Vector2(b.Object().LocalPosition()), test.b);
    EXPECT_EQ(Vector2(a.Object().LocalPosition()), test.a);
    // The tables share one root, so each has to go before the next is made.
    object.Destroy();
  }
}

TEST_F(LayoutTest, DockingPlacesTheParentFirst) {
  const auto dock = [](Widget& widget) -> DockUI& {
    DockUI& docked = widget.Object().Add<DockUI>();
    docked.ParentSide = DockUI::DockSide::Right;
    docked.Side = DockUI::DockSide::Left;
    docked.OffsetTypeIs = DockUI::OffsetType::Pixels;
    docked.OffsetFromParent = 11;
    return docked;
  };
  SceneObject& root = Interface::Root();
  // Last is made before the widget it docks to, so going by age would place it beside a parent
  // that has not moved yet.
  DockUI &last = dock(AddWidget(root, "Last", {20, 20})), &middle = dock(AddWidget(root, "Middle", {40, 40}));
  last.ParentSpriteUI = middle.Object();
  middle.ParentSpriteUI = AddWidget(root, "First", {100, 100}).Object();
  RunFrames(3);
  EXPECT_EQ(middle.Object().LocalPosition().x, 40);  // (50 + 20 + 11 - 1) / 2
  // The 40 is the place of Middle, so this holds only if Middle was placed before.
  EXPECT_EQ(last.Object().LocalPosition().x, 40);    // (40 + 20 + 10 + 11 - 1) / 2
}

TEST_F(LayoutTest, AnchorsCanBeTakenOffAndPutBack) {
  using namespace WidgetExtensions;
  Widget& widget = ui.Image("Image").GetWidget();
  // The four numbers are left, right, bottom and top, and each is named by its share of the
  // target: 0.5 for the bottom is the center.
  EXPECT_EQ(AnchorAbsolute(nullptr, {}, {0, 1, 0.5f, 1}).ToString(),
            "null - 0,0,0,0:Left to left, Right to right, Bottom to center, Top to top");
  // All four sides hang on the upper right corner at (640, 360): left 640 - 50 = 590, right 630,
  // bottom 330, top 350. That is the 40 x 20 below.
  SetUnifiedAnchor(widget, &Interface::Root(), {-50, -10, -30, -10}, AnchorRelative::TopRight);
  // Has to be taken before the anchors are removed, as it copies them from the widget.
  const OriginalAnchor original(widget);
  EXPECT_EQ(original.OriginalAnchors.ToString(), "UI,UI,UI,UI - Abs:[-50,-10,-30,-10] Rel:[1,1,1,1]");
  const Rectangle place{590, 330, 40, 20};
  RemoveAnchors(widget);
  // Moves the pivot but not the picture, so the area stays the same.
  widget.SetPivotInPlace({0, 1});
  EXPECT_EQ(AreaOf(ui["Image"]), place);
  SetVector2Scale(widget, 10.9f, 3.7f);
  // Fractions are cut off, not rounded: 10.9 becomes 10.
  EXPECT_EQ(widget.Size(), Vector2(10, 3));
  // The anchors win over the size and the pivot set meanwhile.
  SetAnchorAdvanced(widget, original.OriginalAnchors);
  EXPECT_EQ(AreaOf(ui["Image"]), place);
}

}  // namespace
