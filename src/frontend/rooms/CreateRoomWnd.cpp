/*
 * Adds a second view to the input window: the form and the list of saved worlds take turns, and
 * SetControlsState shows one while hiding the other. Show refills the list, settles which world is
 * chosen and leaves the waiting to InputWnd::Show. Each choice goes through Choose, which keeps
 * SelectedItemGame, the form's button and the marked row in step.
 */
#include "frontend/rooms/CreateRoomWnd.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "services/ads/AdsManager.h"

namespace {

Ui RowWithIcon(const Ui& form, const char* icon) {
  const Ui row = form.Row("Row");
  row.Icon("Mark", icon, Theme::MenuIcon);
  return row;
}

}  // namespace

void CreateRoomWnd::Build(Ui ui) {
  // Comes first, since the list and its button are added to the card of the base window.
  InputWnd::Build(ui);
  _savedGamesList = _card.ScrollColumn("Worlds").Inset().Gap(Theme::SmallGap);
  _savedGamesCancelButton = _card.Button("CancelWorlds", Cancel(), [this] { OnBack(); });
  _rows =
      RowPool<ListItem>([this](const std::string& name) -> ListItem& { return *_savedGamesList.Item("00" + name); });
}

void CreateRoomWnd::BuildContent(Ui content) {
  _form = content;
  _input = RowWithIcon(_form, "pencil").Field("Name", Term("CreateRoomWnd_ENTER_ROOM_NAME"));
  _passwordInput = RowWithIcon(_form, "key").Field("Password", Term("CreateRoomWnd_ENTER_ROOM_PASS"));
  _passwordInput->SetLimit(Constants::InputMaxLengths::Password);
  _passwordInput->SetPassword(true);
  _selectRoomBtn = RowWithIcon(_form, "globe").RowButton("World", {}, {}, [this] {
    Audio::PlayButtonClick();
    SetControlsState(false);
    _savedGamesList->ResetPosition();
  });
  _selectRoomBtn.Flex().Icon("Arrow", "arrow-right", Theme::SmallIcon);
  _readOnlyChkBx = _form.TickBox("ReadOnly", Term("MultiPlayerWnd_READONLY"));
}

Answer<InputWnd::Entry> CreateRoomWnd::Show(const std::vector<SavedGame>& savedGames) {
  _passwordInput->SetText("");
  // Rows go back to the pool and are taken out again below, instead of being made anew at each
  // showing.
  _rows.PutAllBack();
  for (const SavedGame& game : savedGames) {
    ListItem& row = _rows.Get();
    row.SetText(Verbatim(game.GameName()));
    row.SetValue(game);
    row.OnClick([this](ListItem& clicked) {
      Audio::PlayButtonClick();
      // Read from the row, not captured from the loop, where the reference points into the
      // caller's vector.
      Choose(*clicked.GetValue<SavedGame>());
      SetControlsState(true);
    });
  }
  // An empty SelectedItemGame equals no world, so the search fails and the first world is taken.
  // With no worlds at all, the earlier choice stays as it was.
  const auto chosen = std::find(savedGames.begin(), savedGames.end(), SelectedItemGame);
  if (!savedGames.empty()) Choose(chosen != savedGames.end() ? *chosen : savedGames.front());

  SetControlsState(true);
  // Handed back as the starting text, so a name typed earlier survives.
  const std::string name = _input->Text();
  return InputWnd::Show(Term("CreateRoomWnd_CREATE_ROOM"), {}, name, Term("CreateRoomWnd_START"),
                        Term("CreateRoomWnd_BACK"), {.maxChars = Constants::InputMaxLengths::RoomName});
}

void CreateRoomWnd::OnShown() {
  AdsManager::ShowBannerAd(LocationType::UploadWorld);
}

void CreateRoomWnd::Choose(const SavedGame& game) {
  SelectedItemGame = game;
  _selectRoomBtn.Set(Verbatim(game.GameName()));
  for (size_t row = 0; row < _rows.Count(); row++)
    _rows[row].Button().SetChosen(*_rows[row].GetValue<SavedGame>() == game);
}

void CreateRoomWnd::SetControlsState(bool showsForm) {
  _title.Set(Term(showsForm ? "CreateRoomWnd_CREATE_ROOM" : "CreateRoomWnd_SELECT_SAVED_ROOM"));
  for (const Ui& part : {_form, _buttons}) part.SetShown(showsForm);
  for (const Ui& part : {Ui(_savedGamesList), _savedGamesCancelButton}) part.SetShown(!showsForm);
}

void CreateRoomWnd::OnBack() {
  // Only the form passes the back key on to the base window; from the list it leads back to the
  // form, with the choice unchanged.
  if (_form.IsShown()) return InputWnd::OnBack();
  Audio::PlayButtonClick();
  SetControlsState(true);
}
