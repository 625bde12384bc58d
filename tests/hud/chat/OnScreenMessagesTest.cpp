/*
 * Checks the two message areas of the screen: a chat that scrolls and follows its newest line, and
 * short-lived notices. Lines are added at once but appear when frames run, so tests add, run
 * frames and then read what is visible through Seen. Time is counted in frames, 60 to the second.
 */
#include <gmock/gmock.h>

#include <thread>

#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "hud/chat/OnScreenMessagesWnd.h"
#include "support/Screen.h"

using testing::ElementsAre;

namespace {

class Corners : public Window {
 public:
  Corners() : Window(Role::Behind) {}
  Control<OnScreenMessagesScrollableWnd> chat;
  Control<OnScreenMessagesWnd> notices;

 protected:
  void Build(Ui ui) override {
    chat = ui.Child<OnScreenMessagesScrollableWnd>("Chat").At(Side::TopLeft);
    notices = ui.Child<OnScreenMessagesWnd>("Notices").At(Side::TopRight);
  }
};

class OnScreenMessagesTest : public testing::Test, protected Screen {
 protected:
  // Init is left to the tests, because one of them adds lines before it.
  OnScreenMessagesTest() { window.Show(); }
  void Init() {
    chat.Init(600, 300, 128, 1, Side::Left);
    notices.Init(400, 4, 2, 5, Side::Right);
    chat.SetEnabled(true);
    notices.SetEnabled(true);
  }
  void Say(int count) {
    for (int i = 0; i < count; i++, said++) chat.Add("[u]Bob[/u]> [FF0000]line " + std::to_string(said));
    RunFrames();
  }

  // From the top down, those whose middle is inside the window.
  static std::vector<std::string> Seen(OnScreenMessagesWndBase& lines) {
    const Rectangle area = AreaOf(Ui(lines.Object()));
    // The y axis points up and a map sorts upwards, so the negated height puts the topmost line
    // first.
    std::map<float, std::string> seen;
    for (OnScreenMessage* line : lines.Object().FindAllInChildren<OnScreenMessage>()) {
      const float y = MiddleOf(Ui(line->Object())).y;
      if (line->IsActive() && y > area.y && y < area.y + area.height) seen[-y] = line->Text();
    }
    std::vector<std::string> texts;
    for (const auto& line : seen) texts.push_back(line.second);
    return texts;
  }
  void ScrollBy(float steps) {
    chat.Scroll(steps);
    RunFrames(30);
  }

  // Members are initialised in this order, and chat and notices are reached through the window, so
  // it has to come first.
  Corners& window = Window::Make<Corners>();
  OnScreenMessagesScrollableWnd& chat = *window.chat;
  OnScreenMessagesWnd& notices = *window.notices;
  int said = 0;
};

TEST_F(OnScreenMessagesTest, LinesFromAnyThreadWaitForInit) {
  std::thread([&] {
    chat.Add("early {0}");
    notices.Add("too", Theme::Accent);
  }).join();
  // Ten seconds pass, twice the life of a notice, yet the lines must still be there after Init:
  // their time does not run while they wait.
  RunFrames(600);
  Init();
  RunFrames();
  EXPECT_THAT(Seen(chat), ElementsAre("early {0}"));
  EXPECT_THAT(Seen(notices), ElementsAre("too"));
  EXPECT_EQ(notices.Messages().front()->TextColor(), Theme::Accent);
}

TEST_F(OnScreenMessagesTest, TheChatGrowsThenFollowsAndUsesItsOldestLineAgain) {
  Init();
  EXPECT_EQ(chat.CollidersRect().height, 0);
  Say(2);
  EXPECT_LT(chat.CollidersRect().height, 80);
  const OnScreenMessage* first = chat.Messages().front();
  Say(126);
  // The 129th line takes over the object of the oldest one, moves it to the end and gives it the
  // id 128, which its name shows in seven digits.
  Say(1);
  EXPECT_EQ(chat.CollidersRect().height, 300);
  EXPECT_EQ(chat.CollidersRect().y, 720 - 16 - 300);
  EXPECT_EQ(Seen(chat).back(), "Bob> line 128");
  EXPECT_EQ(chat.Messages().size(), 128u);
  EXPECT_EQ(chat.Messages().back(), first);
  EXPECT_EQ(first->Object().Name(), "0000128");

  chat.Add("on its way");
  // Clear also drops the line that no frame has shown yet, and ids start again at 0.
  chat.Clear();
  Say(1);
  EXPECT_THAT(Seen(chat), ElementsAre("Bob> line 129"));
  EXPECT_EQ(chat.Messages().back()->Id(), 0);
}

TEST_F(OnScreenMessagesTest, AScrolledChatDoesNotJumpUntilItsEndOrAMinute) {
  Init();
  Say(126);
  ScrollBy(5);
  const std::vector<std::string> read = Seen(chat);
  ASSERT_NE(read.back(), "Bob> line 125");
  // These 12 lines make 138, so the ten oldest objects are used again while the player reads. What
  // is in view must stay the same all the same.
  for (int i = 0; i < 4; i++) Say(3);
  EXPECT_EQ(Seen(chat), read);

  ScrollBy(-20);
  Say(1);
  EXPECT_EQ(Seen(chat).back(), "Bob> line 138");

  ScrollBy(5);
  RunFrames(58 * 60);
  Say(1);
  EXPECT_NE(Seen(chat).back(), "Bob> line 139");
  RunFrames(2 * 60);
  Say(1);
  EXPECT_EQ(Seen(chat).back(), "Bob> line 140");
}

TEST_F(OnScreenMessagesTest, ThePlayersSwitchHoldsOverTheHuds) {
  Init();
  chat.Toggle();
  chat.SetEnabled(true);
  Say(40);
  EXPECT_TRUE(Seen(chat).empty());
  chat.Toggle();
  EXPECT_EQ(Seen(chat).back(), "Bob> line 39");
}

TEST_F(OnScreenMessagesTest, OnlyTheSendersNameIsAButton) {
  Init();
  int clicks = 0;
  const Subscription clicked = chat.NameClicked.Subscribe([&] { clicks++; });
  // With 384 lines each of the 128 objects has been used three times. One tap must still give one
  // click, so handlers must not pile up.
  for (int i = 0; i < 3; i++) Say(128);
  const auto tap = [&](float fromLeft) {
    const Rectangle line = AreaOf(Ui(chat.Messages().back()->Object()));
    Down({line.x + fromLeft, line.y + line.height / 2});
    Up({line.x + fromLeft, line.y + line.height / 2});
  };
  tap(10);
  EXPECT_EQ(clicks, 1);
  tap(100);
  chat.Clear();
  chat.Add("Bob has left");
  RunFrames();
  tap(10);
  EXPECT_EQ(clicks, 1);
}

TEST_F(OnScreenMessagesTest, EachNoticeHasItsOwnFiveSeconds) {
  Init();
  for (const char* text : {"1", "2", "3", "4"}) notices.Add(text);
  RunFrames(3 * 60);
  notices.Add("5");
  RunFrames();
  EXPECT_THAT(Seen(notices), ElementsAre("5", "4", "3", "2"));
  // Some 310 frames after the first four were added their 300 are over, while "5" has used only
  // about 130.
  RunFrames(130);
  EXPECT_THAT(Seen(notices), ElementsAre("5"));

  notices.SetEnabled(false);
  notices.Add("6");
  RunFrames(600);
  EXPECT_TRUE(Seen(notices).empty());
  notices.SetEnabled(true);
  // The time starts afresh when the notices are switched on again: "5" had already used 130 frames
  // and is still there after 290 more.
  RunFrames(290);
  EXPECT_THAT(Seen(notices), ElementsAre("6", "5"));
  RunFrames(20);
  EXPECT_TRUE(Seen(notices).empty());
  EXPECT_EQ(notices.Object().FindAllInChildren<OnScreenMessage>().size(), 4u);
}

}  // namespace
