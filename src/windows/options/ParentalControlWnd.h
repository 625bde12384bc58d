// What lies behind the parent's password: the chat's switch, the password, and the address to which a forgotten one is
// sent. OptionsWnd asks for the password and opens it.
#pragma once

#include <string_view>

#include "windows/base/Dialogs.h"
#include "windows/base/Loader.h"
#include "windows/options/OptionWndItem.h"

class ParentalControlWnd : public Window, protected Dialogs {
 public:
  // The first visit ever switches the chat off. The background is opaque, for a running game, or half so.
  void Show(bool enableBackground);
  using Window::Show;
  static bool IsShowing() { return IsAnyShown<ParentalControlWnd>(); }

  void Close();     // nothing happens while a dialog is showing
  void CloseAll();  // with its dialogs
  void OnBack() override { Close(); }
  Event<> Closed;

 protected:
  void Build(Ui ui) override;
  void OnShown() override;

 private:
  void Init();
  Routine ChangePassword();
  Routine ChangeEmail();
  Routine ConfirmEmail(std::string newEmail);
  Answer<::InputWnd::Entry> Ask(std::string_view term, InputOptions options = {});
  Answer<DefaultWnd::Result> Tell(std::string_view term);

  Control<Loader> _loader;
  OptionWndItem *_chat = nullptr, *_changeEmail = nullptr;
};
