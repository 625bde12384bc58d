// An input window with a third button between the other two, for "Forgot your password?".
#pragma once

#include "windows/base/InputWnd.h"

class ParentalControlInputWnd : public InputWnd {
 public:
  // The field has no limit and no focus.
  Answer<Entry> ShowWnd(Caption wndName, Caption message, std::string_view inputText, Caption leftBtn, Caption rightBtn,
                        Caption middleButton, bool isPassword);
  using InputWnd::Close;
  void Close() { Close(Result::RightButton); }

 protected:
  void Build(Ui ui) override;

 private:
  Ui _middleButton;
};
