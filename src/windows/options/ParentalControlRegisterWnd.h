// Asks a parent for the first password, twice. Its owner judges the two texts.
#pragma once

#include <string>

#include "windows/base/DefaultWnd.h"

class ParentalControlRegisterWnd : public DefaultWnd {
 public:
  // With `showLastInputs` the first field holds what it held at the last close.
  void ShowWnd(bool showLastInputs);
  using DefaultWnd::Close;
  void Close() { Close(Result::RightButton); }

  Event<Result, const std::string&, const std::string&> Closed;  // with the password and its confirmation

 protected:
  void BuildContent(Ui content) override;
  void OnShown() override;
  void OnClosed(Result result) override;

 private:
  Control<InputField> _passwordInput, _confirmPasswordInput;
  std::string _lastPassword;
};
