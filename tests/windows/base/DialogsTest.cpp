/*
 * Drives the message dialog and the text input with simulated frames, clicks and keys, and checks
 * what their callers are told. One coroutine asks in the dialog and, as long as the left button
 * answers, asks for a name in the input; another waits for the input's closing event. Both write
 * to one shared list, so a test can read the whole conversation from it.
 */
#include <gmock/gmock.h>

#include "support/Screen.h"
#include "windows/base/InputWnd.h"

using Result = DefaultWnd::Result;
using testing::ElementsAre;

namespace {

class DialogsTest : public testing::Test, protected Screen {
 protected:
  static Ui In(Window& window) { return Ui(window.Object()); }

  Routine Rename() {
    while (co_await dialog.Show(Verbatim("Rename?"), {}) == Result::LeftButton) {
      const InputWnd::Entry entry =
          co_await input.Show(Term("Common_CHANGE", 1), {}, "A name that is long", InputWnd::Ok(), {}, {.maxChars = 3});
      told.push_back(entry.text);
    }
    told.push_back("no");
  }

  Routine AwaitClosing() {
    const auto closed = co_await Next(input.Closed);
    told.push_back(std::get<1>(closed));
  }

  DialogWnd& dialog = Window::Make<DialogWnd>();
  InputWnd& input = Window::Make<InputWnd>();
  Component& flows = SceneObject::Create("Flows").Add<Component>();
  std::vector<std::string> told;
};

TEST_F(DialogsTest, AFlowReadsAsThePlayerLivesIt) {
  flows.Start(Rename());
  flows.Start(AwaitClosing());
  RunFrames();
  EXPECT_FALSE(In(dialog)["Message"].IsShown());
  EXPECT_FALSE(In(dialog)["Rule"].IsShown());
  Click(In(dialog)["Ok"]);
  ASSERT_EQ(Window::Top(), &input);
  EXPECT_FALSE(In(input)["Cancel"].IsShown());
  Type("t");  // the key that opened it
  RunFrames(8);
  // With maxChars at 3 the starting text is "A n". Backspace leaves "A ", and of the typed "xy"
  // only the x still fits, which gives "A x".
  Press(Key::Backspace);
  Type("xy");
  Press(Key::Return);
  EXPECT_FALSE(Input::IsTyping());
  Press(Key::Escape);
  // "A x" comes once from each coroutine. The "no" follows when Escape answers the dialog that the
  // loop has shown again.
  EXPECT_THAT(told, ElementsAre("A x", "A x", "no"));
  EXPECT_FALSE(DefaultWnd::IsShowing());

  input.Input().SetText("");
  input.SetPrevText();
  EXPECT_EQ(input.Input().Text(), "A x");
}

TEST_F(DialogsTest, AnAnswerGoesOnceAndOnlyToWhoAskedLast) {
  const RoutineHandle flow = flows.Start(Rename());
  // Showing the dialog anew takes it away from the coroutine, which ends without an answer and so
  // adds nothing to the list, not even "no".
  dialog.Show(Verbatim("First"), {}).Then([&](Result) {
    told.push_back(dialog.IsShown() ? "too early" : "first");
    dialog.Show(Verbatim("Second"), {}).Then([&](Result) { told.push_back("second"); });
  });
  RunFrames();
  EXPECT_FALSE(flow.IsRunning());
  Press(Key::Escape);
  EXPECT_TRUE(dialog.IsShown());
  // Hiding drops the pending question, so the bare Show brings back a window that nobody waits
  // for, and "second" is never told.
  dialog.Hide();
  dialog.Show();
  Press(Key::Escape);
  EXPECT_THAT(told, ElementsAre("first"));
}

TEST_F(DialogsTest, OnlyAWindowThatShowsClearsTheFlagWhenItIsDestroyed) {
  dialog.Show(Verbatim("Title"), {});
  // The input was never shown, so its end must leave the flag to the dialog that is still open.
  input.Object().Destroy();
  EXPECT_TRUE(DefaultWnd::IsShowing());
  dialog.Object().Destroy();
  EXPECT_FALSE(DefaultWnd::IsShowing());
}

TEST_F(DialogsTest, ScalesFollowDeviceAndBanner) {
  Device::SetFromText("tablet");
  dialog.ChangeSize = input.ChangeSize = true;
  dialog.Show(Verbatim("Title"), {}, 2);
  EXPECT_EQ(dialog.Scale(), 0.5f);
  input.Show(Verbatim("Title"), {}, "", InputWnd::Ok(), {});
  EXPECT_EQ(input.Scale(), 1);
  // The inset alone, without another Show, takes the open window from 1 to 0.8.
  Interface::SetSafeInsets({.bottom = 90});
  EXPECT_EQ(input.Scale(), 0.8f);
}

}  // namespace
