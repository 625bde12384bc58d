/*
 * Shows three rows whose values live in OptionsStorage; Init copies them to the rows, and every
 * change is written to the storage first. A click on the chat row flips the stored flag at once.
 * The other two rows start routines that ask in a dialog, complain and ask again until the input
 * passes or the parent cancels. A new address then goes through a further routine before it is
 * stored.
 */
#include "windows/options/ParentalControlWnd.h"

#include "core/Audio.h"
#include "core/settings/OptionsStorage.h"
#include "windows/options/ParentalControl.h"

using Display = OptionWndItem::Display;
using Result = DefaultWnd::Result;

void ParentalControlWnd::Build(Ui ui) {
  const Ui rows = ui.Page(ParentalControl::Title()).content.Gap(Theme::OptionGap);

  _chat = &OptionWndItem::AddTo(rows, "Chat", "chat", Term("OptionsWnd_CHAT"), Display::Switch);
  Listen(_chat->Clicked, [this] {
    Audio::PlayButtonClick();
    OptionsStorage::EnableChat.Set(!OptionsStorage::EnableChat());
    Init();
  });

  OptionWndItem& password =
      OptionWndItem::AddTo(rows, "ChangePassword", "key", Term("ParentaControl_CHANGE_PASSWORD"), Display::Text);
  Listen(password.Clicked, [this] { Start(ChangePassword()); });

  _changeEmail = &OptionWndItem::AddTo(rows, "ChangeEmail", "mail", Term("ParentaControl_CHANGE_EMAIL"), Display::Text);
  Listen(_changeEmail->Clicked, [this] { Start(ChangeEmail()); });
  _loader = Loader::AddTo(ui);
}

void ParentalControlWnd::Show(bool enableBackground) {
  if (OptionsStorage::IsFirstEnterInParentalControl()) {
    // The chat is switched off before Show(), so that the row shows the new value when OnShown
    // reads it. With the flag cleared, a chat that the parent switches on again stays on at later
    // visits.
    OptionsStorage::EnableChat.Set(false);
    OptionsStorage::IsFirstEnterInParentalControl.Set(false);
  }
  SetShade(enableBackground ? Theme::OpaqueShade : Theme::HalfShade);
  Show();
}

void ParentalControlWnd::OnShown() {
  _loader->SetEnabled(false);
  Init();
}

void ParentalControlWnd::Init() {
  _chat->SetValue(OptionsStorage::EnableChat());
  _changeEmail->SetValue(OptionsStorage::ParentalControlEmail());
}

void ParentalControlWnd::Close() {
  if (!DefaultWnd::IsShowing()) CloseAll();
}

void ParentalControlWnd::CloseAll() {
  HideDialogs();
  Hide();
  // Raised last, when the dialogs and the page are already hidden.
  Closed.Raise();
}

Routine ParentalControlWnd::ChangePassword() {
  constexpr InputOptions kSecret{.maxChars = ParentalControl::LongestPassword, .isPassword = true};
  Audio::PlayButtonClick();
  while (true) {
    // Ask passes an empty text, so a password that was too short has to be typed again from the
    // start.
    const InputWnd::Entry entry = co_await Ask("ParentaControl_ENTER_NEW_PASSWORD_MSG", kSecret);
    if (entry.result != Result::LeftButton) co_return;
    if (ParentalControl::IsLongEnough(entry.text)) co_return OptionsStorage::ParentalControlPassword.Set(entry.text);
    co_await Tell("ParentaControl_PASSWORD_TOO_SHORT");
  }
}

Routine ParentalControlWnd::ChangeEmail() {
  constexpr InputOptions kAddress{.keyboardType = KeyboardType::EmailAddress};
  Audio::PlayButtonClick();
  while (true) {
    const InputWnd::Entry entry = co_await Ask("ParentaControl_ENTER_NEW_EMAIL_MSG", kAddress);
    if (entry.result != Result::LeftButton) co_return;
    if (ParentalControl::IsEmailvalid(entry.text)) {
      // The address is handed over by value, because this routine and its entry end while the
      // confirmation is still waiting.
      Start(ConfirmEmail(entry.text));
      co_return;
    }
    // An empty text gets a complaint of its own; whatever else fails the check counts as
    // incorrect.
    const char* complaint = entry.text.empty() ? "ParentalControl_EMPTY_EMAIL" : "ParentaControl_INCORRECT_EMAIL";
    co_await Tell(complaint);
  }
}

// An address counts once the code that was sent to it has been typed.
Routine ParentalControlWnd::ConfirmEmail(std::string newEmail) {
  _loader->SetEnabled(true);
  const bool isSent = co_await ParentalControl::SendConfirmationCode(newEmail);
  _loader->SetEnabled(false);
  co_await Tell(isSent ? "ParentaControl_SEND_CONFIRM_CODE" : ParentalControl::kNotSent);
  if (!isSent) co_return;
  // A wrong code leads to another try, but no new code is sent. Cancelling leaves the old address
  // in the storage.
  while (true) {
    const InputWnd::Entry entry = co_await Ask("ParentalControl_ENTER_CONFIRM_CODE");
    if (entry.result != Result::LeftButton) co_return;
    if (entry.text == OptionsStorage::ConfirmEmailCode()) break;
    co_await Tell("ParentalControl_WRONG_CONFIRM_CODE");
  }
  OptionsStorage::ParentalControlEmail.Set(newEmail);
  Init();
}

Answer<InputWnd::Entry> ParentalControlWnd::Ask(std::string_view term, InputOptions options) {
  return InputWnd().Show(ParentalControl::Title(), Term(term), "", InputWnd::Ok(), InputWnd::Cancel(), options);
}

Answer<Result> ParentalControlWnd::Tell(std::string_view term) {
  return MessageWnd().Show(ParentalControl::Title(), Term(term));
}
