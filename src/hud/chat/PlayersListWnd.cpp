/*
 * Builds a window of two halves: rows of players on the left, the chosen player's chat lines on
 * the right. Show sorts the players and fills pooled rows, then opens the window. Each change of
 * choice goes through Choose, which sets _selected and then redraws the buttons and the messages
 * from it. While the window is shown it also listens to the session's chat and adds the lines of
 * the chosen player. Muting is written to the options first, as the row, the buttons and the
 * messages all read it back from there.
 */
#include "hud/chat/PlayersListWnd.h"

#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "core/Audio.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/StringUtils.h"
#include "engine/drawing/Texture.h"
#include "engine/interface/Panel.h"
#include "hud/chat/ChatHistory.h"
#include "hud/chat/Muting.h"
#include "net/Multiplayer.h"
#include "services/ads/AdsManager.h"
#include "skins/SkinHelper.h"

namespace {

// Only the text of the row changes for a muted player. The row's value keeps the true name, so
// that unmuting can bring it back.
Caption NameInList(const PlayerInfo& player) {
  return Verbatim(IsEnemyMuted(player.id) ? "[BLOCKED]" : player.name);
}

// Both the stored lines and the arriving ones pass this test, so the two ways into the list agree.
bool IsHeard(const PlayerInfo& player) {
  return OptionsStorage::EnableChat() && !IsEnemyMuted(player.id);
}

// The face area comes in fractions of the atlas and is scaled to its size: an x of 0.125 on an
// atlas 64 wide gives 8.
SpritePicture FaceOf(int packedSkin) {
  const std::shared_ptr<Texture>& atlas = SkinHelper::GetSkinPack(packedSkin).Atlas();
  const Rectangle face = SkinHelper::GetFaceArea(SkinHelper::GetSkin(packedSkin).Index);
  const Vector2 size = Pictures::SizeOf({atlas});
  return {atlas, {face.x * size.x, face.y * size.y, face.width * size.x, face.height * size.y}};
}

}  // namespace

void PlayersListWnd::Build(Ui ui) {
  const PageUi page = ui.Page(Term("GameMenuWnd_PLAYERS_LIST"));
  page.back.Set(Term("HelpWnd_BACK"));
  _title = page.title;
  _roomName = page.corner.Heading("Room").Hug().Tint(Theme::Dim).TextSize(Theme::BodyText).Align(1).Lines(2);
  _roomName.Most({Theme::CardWidth, 0});

  const Ui halves = page.content.Row("Halves").Flex();
  _players = halves.ScrollColumn("Players").Inset().Flex(2);
  _rows = RowPool<ListItem>([this](std::string name) -> ListItem& {
    const Ui row = _players.Item(std::move(name));
    const Ui caption = row["Caption"];
    row.Icon("Face", {}, Theme::Knob).Depth(1);
    caption.MoveToEnd().Lines(1).Depth(2);
    return *Control<ListItem>(row);
  });

  const Ui right = halves.Layers("Chat").Flex(3);
  _messages = right.ScrollColumn("Messages").Inset().Padding(Theme::Padding);
  _hint =
      right.Layers("Above").Add<Panel>(1).Heading("Hint", Term("PlayersListWnd_MESSAGE")).Centred().Tint(Theme::Dim);

  _report = page.bar.Button("Report", Term("HelpWnd_REPORT_ABUSE"), [this] { OnReportClicked(); });
  _mute = page.bar.Button("Mute", {}, [this] { OnMuteClicked(); });
}

void PlayersListWnd::SetRoomName(std::string_view roomName) {
  _roomName.Set(Term("PlayersListWnd_ROOM", roomName));
}

// ---- Opening and closing ----

void PlayersListWnd::Show(const std::map<int, PlayerInfo>& enemies) {
  // A copy, because the sort below reorders it, while the map stays in the order of its keys.
  std::vector<PlayerInfo> players;
  players.reserve(enemies.size());
  for (const auto& enemy : enemies) players.push_back(enemy.second);
  Show(std::move(players));
}

void PlayersListWnd::Show(std::vector<PlayerInfo> enemies) {
  // Case does not count, so "adam" comes before "Zed". Names that differ in case only keep the
  // order in which they came.
  std::ranges::stable_sort(enemies, {}, [](const PlayerInfo& player) { return StringUtils::ToLower(player.name); });
  // Before the rows go back: _selected points at one of them, and its colour must be plain again
  // when the row serves another player.
  Choose(nullptr);
  _rows.PutAllBack();
  for (const PlayerInfo& player : enemies) {
    if (!player.name.empty()) AddRow(player);
  }
  _title.Set(Marked("{0} ({1})", Term("GameMenuWnd_PLAYERS_LIST"), enemies.size()));
  Show();
  _players->ResetPosition();
}

// The window can also be opened by the plain Show, with the rows of last time, so the choice is
// dropped here too.
void PlayersListWnd::OnShown() {
  AdsManager::HideAllBannerAds(true);
  Choose(nullptr);
  ListenWhileShown(_session.ChatMsgReceived, [this](const std::string& line, bool) { OnChatMsgReceived(line); });
}

void PlayersListWnd::Close() {
  Hide();
  Closed.Raise();
}

void PlayersListWnd::OnBack() {
  Audio::PlayButtonClick();
  Close();
}

// ---- The players ----

void PlayersListWnd::AddRow(const PlayerInfo& player) {
  // The row may have shown another player before, so text, value, click and face are all set anew.
  ListItem& row = _rows.Get();
  row.SetText(NameInList(player));
  row.SetValue(player);
  row.OnClick([this](ListItem& clicked) { Choose(&clicked); });
  Control<Sprite>(Ui(row.Object())["Face"])->SetPicture(FaceOf(player.skinId));
}

// Points into the chosen row's value, so it holds only until that row gets another player. Null
// when no row is chosen.
const PlayerInfo* PlayersListWnd::SelectedPlayer() const {
  return _selected ? _selected->GetValue<PlayerInfo>() : nullptr;
}

// Choosing the row that is chosen already is allowed and serves as a redraw; OnMuteClicked relies
// on it. Null clears the choice.
void PlayersListWnd::Choose(ListItem* row) {
  if (_selected) _selected->SetTextColor(Theme::Text);
  _selected = row;
  if (_selected) _selected->SetTextColor(Theme::Chosen);
  ShowButtons();
  ShowMessages();
}

// The hint and the two buttons exclude each other: without a player only the hint shows.
void PlayersListWnd::ShowButtons() {
  const PlayerInfo* player = SelectedPlayer();
  _hint.SetShown(!player);
  _report.SetShown(player);
  _mute.SetShown(player);
  _mute.Set(Term(player && IsEnemyMuted(player->id) ? "PlayersListWnd_UNMUTE" : "PlayersListWnd_MUTE"));
}

void PlayersListWnd::OnMuteClicked() {
  const PlayerInfo* player = SelectedPlayer();
  if (!player) return;
  const bool mutes = !IsEnemyMuted(player->id);
  OptionsStorage::SetEnemyMuted(player->id, mutes);
  // Only muting removes the stored lines; unmuting leaves the history as it is.
  if (mutes) ChatHistory::Remove(player->name);
  // The row of a player who has left the session keeps its text. Buttons and messages are redrawn
  // in either case.
  if (_session.Enemies().contains(player->id)) _selected->SetText(NameInList(*player));
  Choose(_selected);
  MuteChanged.Raise(player->id);
}

void PlayersListWnd::OnReportClicked() {
  if (!SelectedPlayer()) return;
  // A copy, because SelectedPlayer points into a row, and a listener of Closed may fill the list
  // again before the report is raised.
  const PlayerInfo player = *SelectedPlayer();
  Close();
  ReportAbuse.Raise(player);
}

// ---- The chosen one's lines ----

void PlayersListWnd::ShowMessages() {
  // The old lines go first, so without a choice the list stays empty. Otherwise it holds one
  // notice or the player's stored lines, never both.
  _messages.Clear();
  const PlayerInfo* player = SelectedPlayer();
  if (!player) return;
  if (!IsHeard(*player)) {
    AddMessage(Term("CHAT_ChatDisabled"));
  } else if (const auto* texts = ChatHistory::Get(player->name)) {
    for (const std::string& text : *texts) AddMessage(Marked(text));
  } else {
    AddMessage(Term("Constants.Messages.NoMessagesFromPlayer", player->name));
  }
  _messages->ResetPosition();
}

void PlayersListWnd::AddMessage(Caption text) {
  // The name is the number of children so far, padded to three digits: 000 for the first, 012 for
  // the thirteenth.
  _messages.Text(fmt::format("{:03}", _messages.Inside().Children().size()), std::move(text));
}

// The history has the line already: the room subscribed before this window did.
void PlayersListWnd::OnChatMsgReceived(const std::string& line) {
  const PlayerInfo* player = SelectedPlayer();
  if (!player || !IsHeard(*player) || ChatHistory::SenderOf(line) != player->name) return;
  const auto* texts = ChatHistory::Get(player->name);
  // With two or more stored lines the newest is simply added. With the first one the list still
  // shows the notice that there are none, so it is built again.
  texts && texts->size() > 1 ? AddMessage(Marked(texts->back())) : ShowMessages();
}
