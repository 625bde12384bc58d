// Asks what a new room is to be: its name, a password, which saved world, and whether guests may only look.
//
//   const InputWnd::Entry entry = co_await form.Show(GetCreativeSavedGames());
//   session.CreateRoom(entry.text, form.Password(), form.IsReadOnly());
//
// Shown again it has forgotten the password, and nothing else.
#pragma once

#include <optional>
#include <vector>

#include "storage/SavedGame.h"
#include "windows/base/InputWnd.h"

class CreateRoomWnd : public InputWnd {
 public:
  using Window::Show;
  Answer<Entry> Show(const std::vector<SavedGame>& savedGames);

  const std::string& Password() const { return _passwordInput->Text(); }
  void SetPassword(std::string_view password) { _passwordInput->SetText(password); }
  bool IsReadOnly() const { return _readOnlyChkBx->IsOn(); }
  // The chosen world; set it to choose in advance. When it is not among those shown, the first one takes its place.
  std::optional<SavedGame> SelectedItemGame;

  void OnBack() override;  // from the list of worlds to the form

 protected:
  void Build(Ui ui) override;
  void BuildContent(Ui content) override;
  void OnShown() override;

 private:
  void Choose(const SavedGame& game);
  void SetControlsState(bool showsForm);  // else the list of worlds

  Ui _form, _selectRoomBtn, _savedGamesCancelButton;
  Control<InputField> _passwordInput;
  Control<Toggle> _readOnlyChkBx;
  Control<UIScrollViewAdv> _savedGamesList;
  RowPool<ListItem> _rows;
};
