#include <fmt/format.h>

#include "driver/Sweep.h"
#include "hud/chat/ChatHistory.h"
#include "hud/chat/ChatInputMessageWindow.h"
#include "hud/chat/PlayersListWnd.h"
#include "net/Multiplayer.h"
#include "skins/SkinHelper.h"

namespace {

void ShowFullRoom() {
  std::vector<PlayerInfo> players{{1, "Abigail", 3}, {2, "AWWWWWWWWWWWWWWW", 7}};
  for (int16_t i = 3; i < 20; i++)
    players.push_back({i, fmt::format("Builder{}", i), int16_t(SkinHelper::Packed(i % 9, i))});
  auto& list = Window::Make<PlayersListWnd>(Multiplayer::Instance());
  list.SetRoomName("The very long name of a castle that has sixty-four signs in it!!");
  list.Show(players);
}

const Journey::Steps kWindows([] {
  Sweep::Add("ChatInputMessageWindow",
             [] { Window::Make<ChatInputMessageWindow>().Show(Term("MultiplayerGame_ENTER_MESSAGE"), 48); });
  Sweep::Add("PlayersListWnd", ShowFullRoom);
  const auto chooseOne = [] {
    for (int i = 0; i < 5; i++) {
      ChatHistory::Add("Abigail> [FFD060]Who has been digging under my tower again?");
      ChatHistory::Add("Abigail> Come and see the bridge");
    }
    ShowFullRoom();
    Journey::Do("press PlayersListWnd/Players/000");
  };
  Sweep::Add("PlayersListWnd-chosen", chooseOne, {.undo = ChatHistory::Clear});
});

}  // namespace
