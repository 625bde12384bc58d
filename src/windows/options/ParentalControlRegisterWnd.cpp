/*
 * Both fields are built once, filled anew at each showing, and read and emptied at closing. The
 * two texts then leave with Closed, and nothing here compares them.
 */
#include "windows/options/ParentalControlRegisterWnd.h"

#include "windows/options/ParentalControl.h"

void ParentalControlRegisterWnd::BuildContent(Ui content) {
  content.Text("PasswordMessage", Term("ParentaControl_SET_PASSWORD_MSG"));
  _passwordInput = content.Field("Password");
  content.Text("ConfirmMessage", Term("ParentalControl_CONFIRM_PASSWORD"));
  _confirmPasswordInput = content.Field("Confirm");
  for (const Control<InputField>& field : {_passwordInput, _confirmPasswordInput}) {
    field->SetLimit(ParentalControl::LongestPassword);
    field->SetPassword(true);
  }
}

void ParentalControlRegisterWnd::ShowWnd(bool showLastInputs) {
  _passwordInput->SetText(showLastInputs ? _lastPassword : "");
  _confirmPasswordInput->SetText("");
  Show(ParentalControl::Title());
}

void ParentalControlRegisterWnd::OnShown() {
  const auto followBanner = [this] { SetScale(IsBesideBanner() ? 0.8f : 1); };
  // Applied once by hand, because the listener below runs only when the safe area changes later.
  followBanner();
  ListenWhileShown(Interface::SafeAreaChanged, followBanner);
}

void ParentalControlRegisterWnd::OnClosed(Result result) {
  const std::string password = _passwordInput->Text(), confirmation = _confirmPasswordInput->Text();
  // Kept whatever the result, so a cancelled attempt can be shown again too. The confirmation is
  // not kept and has to be typed anew.
  _lastPassword = password;
  _passwordInput->SetText("");
  _confirmPasswordInput->SetText("");
  DefaultWnd::OnClosed(result);
  Closed.Raise(result, password, confirmation);
}
