// The other players of the room. Choosing one shows that player's last lines, and offers to mute or report them.
//
//   PlayersListWnd& list = Window::Make<PlayersListWnd>(Multiplayer::Instance());
//   list.SetRoomName(session.JoinedRoomName());
//   list.Show(session.Enemies());
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "net/wire/Records.h"
#include "ui/Window.h"

class Multiplayer;

class PlayersListWnd : public Window {
 public:
  explicit PlayersListWnd(Multiplayer& session) : _session(session) {}

  void SetRoomName(std::string_view roomName);
  using Window::Show;
  void Show(std::vector<PlayerInfo> enemies);
  void Show(const std::map<int, PlayerInfo>& enemies);
  void Close();  // Hide alone raises nothing
  void OnBack() override;

  Event<> Closed;
  Event<const PlayerInfo&> ReportAbuse;  // right after Closed
  Event<int> MuteChanged;                // the player's id; the settings know it already

  const PlayerInfo* SelectedPlayer() const;  // none until a row is chosen

 protected:
  void Build(Ui ui) override;
  void OnShown() override;

 private:
  void AddRow(const PlayerInfo& player);
  void Choose(ListItem* row);
  void ShowButtons();
  void ShowMessages();
  void AddMessage(Caption text);
  void OnChatMsgReceived(const std::string& line);
  void OnMuteClicked();
  void OnReportClicked();

  Multiplayer& _session;
  Ui _title, _roomName, _hint, _mute, _report;
  Control<UIScrollViewAdv> _players, _messages;
  RowPool<ListItem> _rows;
  ListItem* _selected = nullptr;
};
