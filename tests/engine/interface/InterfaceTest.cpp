// The interface as data, without any drawing.
#include "engine/interface/Interface.h"

#include <gmock/gmock.h>

#include "engine/interface/Label.h"
#include "engine/interface/Panel.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneTree.h"

namespace {

// A screen of 1440 x 720 pixels: a pixel is a unit.
class InterfaceTest : public testing::Test {
 protected:
  // Only the screen size is replaced; the other facts stay as they were. With 1440 x 720 the
  // root's middle is 0, 0 and the screen reaches from -720 to 720 and from -360 to 360, which is
  // what the expected numbers below rest on.
  InterfaceTest() {
    Device::Facts facts = Device::Get();
    facts.screenWidth = 1440;
    facts.screenHeight = 720;
    Device::Set(facts);
  }
  // Objects are destroyed first and freed second, so that the next test finds none of these
  // widgets under the root. The default facts come back last.
  ~InterfaceTest() override {
    SceneTree::DestroyAll();
    SceneTree::FreeDestroyed();
    Device::Set({});
  }

  static Widget& Add(SceneObject& parent, Vector3 place, Vector2 size) {
    SceneObject& object = SceneObject::Create("Widget", &parent);
    object.SetLocalPosition(place);
    return object.Add<Widget>(size);
  }

  // In units below the root.
  static Rectangle AreaOf(Widget& widget) {
    // The area is relative to the widget's own object, so its corner is taken through the object's
    // transform. Width and height are passed on unscaled: compare them only for widgets that have
    // the scale of the root.
    Rectangle area = widget.Area();
    Vector3 corner = widget.Object().ToWorld({area.x, area.y, 0});
    return {corner.x, corner.y, area.width, area.height};
  }

  // Initialized before the constructor's body runs, thus before the screen gets its size.
  SceneObject& root = Interface::Root();
};

// The four cutouts are left, right, bottom and top. 90x0x20x10 moves the left side from -720 to
// -630 and the bottom from -360 to -340, and leaves 1440 - 90 = 1350 by 720 - 30 = 690. An inset
// of 100 at the top comes on top of the cutout: the height falls to 590 and the corner stays.
TEST_F(InterfaceTest, TheSafeAreaIsWhatCutoutsAndBannersLeave) {
  Widget& safe = *Interface::SafeArea().Find<Widget>();
  int changes = 0;
  Subscription change = Interface::SafeAreaChanged.Subscribe([&] { ++changes; });
  const auto set = [](const char* text) {
    Device::SetFromText(text);
    Interface::Layout();
  };
  set("cutouts=90x0x20x10");
  EXPECT_EQ(AreaOf(safe), (Rectangle{-630, -340, 1350, 690}));
  // No Layout follows here, unlike in set: new insets have to show at once.
  Interface::SetSafeInsets({.top = 100});
  EXPECT_EQ(AreaOf(safe), (Rectangle{-630, -340, 1350, 590}));
  set("cutouts=0x90x20x10");
  EXPECT_EQ(AreaOf(safe), (Rectangle{-720, -340, 1350, 590})) << "the phone was turned";
  Interface::SetSafeInsets({});
  EXPECT_EQ(AreaOf(safe), (Rectangle{-720, -340, 1350, 690}));
  set("cutouts=0x0x0x0");
  EXPECT_EQ(AreaOf(safe), (Rectangle{-720, -360, 1440, 720}));
  // One notice for each of the three cutout texts and the two calls of SetSafeInsets.
  EXPECT_EQ(changes, 5);
  set("screen=2880x1440");
  EXPECT_EQ(changes, 6) << "who counts in pixels has to count anew, though there are as many units";
}

// An anchor names an object, a fraction of its extent (0 is left or bottom, 1 is right or top) and
// an offset in units. One anchor moves the widget and keeps its size; two opposite ones set the
// size as well.
TEST_F(InterfaceTest, AnchorsHoldTheSidesThatTheyName) {
  Widget& window = Add(root, {100, 0, 0}, {200, 100});  // from 0 to 200 and -50 to 50
  SceneObject* target = &window.Object();
  struct Case {
    Anchors anchors;
    Rectangle expected;
  };
  // Worked out for the window from 0 to 200: right at 1 with -5 is 195, so a width of 20 begins at
  // 175; with left at 0 + 5 the width becomes 195 - 5 = 190. In the last case the sides are
  // crossed, left at 200 and right at 0: the left one holds and the width is 0, not negative.
  for (const Case& test : std::vector<Case>{
           {{}, {-10, -10, 20, 20}},
           {{.left = {target, 0, 5}}, {5, -10, 20, 20}},
           {{.right = {target, 1, -5}}, {175, -10, 20, 20}},
           {{.left = {target, 0, 5}, .right = {target, 1, -5}}, {5, -10, 190, 20}},
           {{.bottom = {target, 0.5f, 0}, .top = {target, 1, 0}}, {-10, 0, 20, 50}},
           {{.left = {&root, 0, 0}, .top = {&root, 1, 0}}, {-720, 340, 20, 20}},
           {{.left = {target, 1, 0}, .right = {target, 0, 0}}, {200, -10, 0, 20}},
       }) {
    for (Vector2 pivot : {Vector2(0.5f), Vector2(0, 1)}) {
      // The place makes up for the pivot, so both widgets start out covering -10 to 10: the middle
      // pivot sits at 0, 0 and the upper left one at -10, 10.
      Widget& widget = Add(root, {20 * pivot.x - 10, 20 * pivot.y - 10, 0}, {20, 20});
      widget.SetPivot(pivot);
      widget.SetAnchors(test.anchors);
      Interface::Layout();
      EXPECT_EQ(AreaOf(widget), test.expected) << "case " << test.expected.x << " pivot " << pivot.x;
      widget.Object().Destroy();
    }
  }
}

// The widget created first hangs on the one created second, so laying out in order of creation
// would use a stale side. The left half of the screen is 720 units, which takes 1440 at a scale of
// 0.5; the other widget then fills 0 to 720.
TEST_F(InterfaceTest, AnchorsFollowOthersWhateverTheirOrderAndScale) {
  Widget& last = Add(root, {}, {10, 10});
  SceneObject& small = SceneObject::Create("Small", &root);
  small.SetLocalScale(Vector3(0.5f));
  Widget& first = Add(small, {}, {10, 10});
  last.SetAnchors({.left = {&first.Object(), 1, 0}, .right = {&root, 1, 0}});
  first.SetAnchors({.left = {&root, 0, 0}, .right = {&root, 0.5f, 0}});
  Interface::Layout();
  EXPECT_EQ(first.Size().x, 1440) << "720 units of the screen at half size";
  EXPECT_EQ(AreaOf(last).x, 0);
  EXPECT_EQ(AreaOf(last).width, 720);
}

TEST_F(InterfaceTest, ASubtreeIsLaidOutAtOnceEvenWhileSwitchedOff) {
  Widget& window = Add(root, {}, {300, 100});
  window.Object().SetActive(false);
  Widget& row = Add(window.Object(), {}, {10, 10});
  row.SetAnchors({.left = {&window.Object(), 0, 0}, .right = {&window.Object(), 1, 0}});
  Interface::Layout(window.Object());
  EXPECT_EQ(row.Size().x, 300);
}

// Size is the box of the label, TextSize the room its letters take. Without a fit the box follows
// the text; wrapping lets it grow by lines of 20, while shrinking and cutting keep the box that
// was given.
TEST_F(InterfaceTest, LabelsFitTheirTexts) {
  Label& label = SceneObject::Create("Label", &root).Add<Label>("one two three four", 20);
  Vector2 whole = label.Size();
  EXPECT_EQ(whole.y, 20);
  EXPECT_GT(whole.x, 100);

  label.SetFit(Label::Fit::Wrap, {whole.x * 0.6f, 20});
  EXPECT_EQ(label.LineCount(), 2);
  EXPECT_EQ(label.Size().y, 40);
  label.SetText("onetwothreefour onetwothreefour");
  EXPECT_LE(label.TextSize().x, whole.x * 0.6f) << "words too long for a line are broken";
  EXPECT_GE(label.LineCount(), 3);
  label.SetText("一二三四五六七八九十一二三四五六七八九十");
  EXPECT_GE(label.LineCount(), 3) << "no blanks needed";
  EXPECT_LE(label.TextSize().x, whole.x * 0.6f);

  for (Label::Fit fit : {Label::Fit::Shrink, Label::Fit::Cut}) {
    label.SetText("one two three four");
    label.SetFit(fit, {whole.x / 2, 20});
    EXPECT_LE(label.TextSize().x, whole.x / 2);
    // The lower bound sees to it that the text uses the room it has, rather than vanishing or
    // shrinking far too much.
    EXPECT_GT(label.TextSize().x, whole.x / 3);
    EXPECT_EQ(label.Size(), Vector2(whole.x / 2, 20));
  }
  label.SetText("");
  EXPECT_EQ(label.TextSize().x, 0);
}

TEST_F(InterfaceTest, TouchesFindTheUppermostWidgetThatPanelsLeaveVisible) {
  Widget& back = Add(root, {}, {400, 400});
  Widget& list = Add(root, {}, {100, 100});
  // The panel clips its children to 100 x 100, so of the row's 300 units only -50 to 50 can be
  // touched.
  list.Object().Add<Panel>(0, true);
  Widget& row = Add(list.Object(), {}, {300, 20});
  for (Widget* widget : {&back, &row}) widget->SetTakesTouches(true);
  auto at = [](Vector2 place) { return Interface::At(Interface::ToPixels(place)); };
  EXPECT_EQ(at({0, 0}), &row);
  // This place is within the list but above the row. The list takes no touches itself, so the
  // touch falls through to what lies behind.
  EXPECT_EQ(at({0, 30}), &back);
  EXPECT_EQ(at({80, 0}), &back) << "clipped";
  EXPECT_EQ(at({0, 300}), nullptr);
  row.Object().SetActive(false);
  EXPECT_EQ(at({0, 0}), &back);
  row.Object().SetActive(true);
  row.Object().Destroy();
  SceneTree::FreeDestroyed();
  EXPECT_EQ(at({0, 0}), &back);

  Widget& button = Add(root, {}, {10, 10});
  button.SetTakesTouches(true);
  EXPECT_EQ(at({0, 0}), &button);
  // The widget goes while its object lives on, so the search must forget the widget itself and not
  // rely on the object's end.
  button.Remove();  // its object stays
  SceneTree::FreeDestroyed();
  EXPECT_EQ(at({0, 0}), &back);
}

}  // namespace
