/*
 * Checks the chat's history, its input window and the list of players by clicking and typing as a
 * player would. A heard line goes into ChatHistory first and is then announced by the session, and
 * the list shows the lines of the chosen player. Colour, muted players and the chat switch live in
 * OptionsStorage, which the windows share with the tests.
 */
#include <gmock/gmock.h>

#include "core/settings/OptionsStorage.h"
#include "hud/chat/ChatHistory.h"
#include "hud/chat/ChatInputMessageWindow.h"
#include "hud/chat/PlayersListWnd.h"
#include "net/Multiplayer.h"
#include "support/Screen.h"

using testing::ElementsAre;
using Button = ChatInputMessageWindow::WindowButtonType;

namespace {

class ChatWindowsTest : public testing::Test, protected Screen {
 protected:
  // The history and the options are static and outlive a test, so they are put back here;
  // otherwise a muted player or a chat switched off would leak into the next one.
  ~ChatWindowsTest() override {
    ChatHistory::Clear();
    OptionsStorage::ChatColorHex.Hold("");
    OptionsStorage::MutedEnemyIds.Hold({});
    OptionsStorage::EnableChat.Hold(true);
  }
  static std::vector<std::string> TextsIn(const Ui& ui) {
    std::vector<std::string> texts;
    for (const Label* label : ui.Object().FindAllInChildren<Label>()) {
      // Hidden labels may still hold old texts, so only active ones count.
      if (label->IsActive()) texts.push_back(label->Text());
    }
    return texts;
  }
};

TEST_F(ChatWindowsTest, TheHistoryKeepsTenTextsUnderThePlainName) {
  ChatHistory::Add("a> b> c");
  ChatHistory::Add("nobody's");
  // Eleven texts, 0 to 10, go in, so the oldest is dropped and "1" comes first. The name ends at
  // the first "> " and loses its markup; a line without that separator is not kept at all.
  for (int i = 0; i <= 10; i++) ChatHistory::Add("[u]Bob[/u]> " + std::to_string(i));
  EXPECT_THAT(*ChatHistory::Get("a"), ElementsAre("b> c"));
  EXPECT_EQ(ChatHistory::Get("Bob")->size(), 10u);
  EXPECT_EQ(ChatHistory::Get("Bob")->front(), "1");
  ChatHistory::Remove("Bob");
  EXPECT_FALSE(ChatHistory::Get("Bob"));
  EXPECT_FALSE(ChatHistory::Get("nobody's"));
}

TEST_F(ChatWindowsTest, TheStoredColourIsReadOrWhite) {
  // Six hex digits count with a leading # or in brackets and come out in capitals; an empty text
  // or seven digits give white.
  for (const auto& [stored, mark] : std::vector<std::pair<std::string, std::string>>{
           {"#1a2B3c", "[1A2B3C]"}, {"[00FF07]", "[00FF07]"}, {"", "[FFFFFF]"}, {"1234567", "[FFFFFF]"}}) {
    OptionsStorage::ChatColorHex.Hold(stored);
    EXPECT_EQ(Window::Make<ChatInputMessageWindow>().ColorHex(), mark);
  }
}

TEST_F(ChatWindowsTest, ASliderChangesItsChannelAloneAndIsRemembered) {
  OptionsStorage::ChatColorHex.Hold("[FF1D3B]");
  auto& input = Window::Make<ChatInputMessageWindow>();
  input.Show({}, 10);
  Click(Ui(input.Object())["Red"]);
  // A click in the middle of the slider sets red to half of 255, rounded down to 127 or 7F, and
  // leaves 1D and 3B as they were.
  EXPECT_EQ(OptionsStorage::ChatColorHex(), "[7F1D3B]");
  Click(Ui(input.Object())["Swatch"]);
  EXPECT_NE(input.ColorHex(), "[7F1D3B]");
  EXPECT_EQ(OptionsStorage::ChatColorHex(), input.ColorHex());
}

TEST_F(ChatWindowsTest, TheInputHandsItsTextOverOnceHoweverItCloses) {
  auto& input = Window::Make<ChatInputMessageWindow>();
  std::vector<std::pair<std::string, Button>> answers;
  const Subscription closed =
      input.Closed.Subscribe([&](const std::string& text, Button button) { answers.emplace_back(text, button); });
  input.Show({}, ChatInputMessageWindow::LimitFor(std::string(43, 'x')), "/");
  RunFrames(10);
  Type("time 12");
  Press(Key::Return);
  input.Show({}, ChatInputMessageWindow::LimitFor(std::string(60, 'x')));
  RunFrames(10);
  Type("no");
  Press(Key::Escape);
  // Two answers for two closings show that neither raised the event twice. The limit cuts "/time
  // 12" to "/time", and even after 60 letters there is room for one, so "no" arrives as "n".
  EXPECT_THAT(answers, ElementsAre(std::pair("/time", Button::OkButton), std::pair("n", Button::CancelButton)));
  EXPECT_FALSE(input.IsShown());
}

TEST_F(ChatWindowsTest, TheListFollowsTheChosenPlayersLines) {
  Multiplayer session;
  const auto hear = [&](const std::string& line) {
    ChatHistory::Add(line);
    session.ChatMsgReceived.Raise(line, false);
  };
  auto& list = Window::Make<PlayersListWnd>(session);
  const Ui ui(list.Object());
  const std::vector<PlayerInfo> players{{1, "bob"}, {2, "Alice"}, {3, ""}, {4, "Carl"}};
  list.Show(players);
  // Sorted without regard to case; the player with an empty name gets no row but still counts in
  // the title.
  EXPECT_THAT(TextsIn(ui["Players"]), ElementsAre("Alice", "bob", "Carl"));
  EXPECT_THAT(TextsIn(ui["Title"]), ElementsAre("Players (4)"));
  EXPECT_FALSE(ui["Mute"].IsShown());

  Click(ui["Players"]["001"]);
  EXPECT_THAT(TextsIn(ui["Messages"]), ElementsAre("bob hasn't written anything yet."));
  for (const char* line : {"[u]bob[/u]> [FF0000]one", "[u]Carl[/u]> his", "[u]bob[/u]> two"}) hear(line);
  EXPECT_THAT(TextsIn(ui["Messages"]), ElementsAre("one", "two"));

  Click(ui["Mute"]);  // that player has left the room meanwhile
  EXPECT_THAT(TextsIn(ui["Messages"]), ElementsAre("The chat is off."));
  EXPECT_THAT(TextsIn(ui["Players"]), ElementsAre("Alice", "bob", "Carl"));
  list.Show(players);
  // Muting takes effect on the messages at once, but the row changes its name only when the list
  // is shown anew, which also drops the selection.
  EXPECT_THAT(TextsIn(ui["Players"]), ElementsAre("Alice", "[BLOCKED]", "Carl"));
  EXPECT_FALSE(list.SelectedPlayer());

  OptionsStorage::EnableChat.Hold(false);
  Click(ui["Players"]["002"]);
  hear("[u]Carl[/u]> again");
  EXPECT_THAT(TextsIn(ui["Messages"]), ElementsAre("The chat is off."));

  std::string told;
  const Subscription closed = list.Closed.Subscribe([&] { told += "closed, "; });
  const Subscription reported = list.ReportAbuse.Subscribe([&](const PlayerInfo& player) { told += player.name; });
  Click(ui["Report"]);
  // The window closes before the report is raised, so whoever handles the report finds it already
  // closed.
  EXPECT_EQ(told, "closed, Carl");
}

}  // namespace
