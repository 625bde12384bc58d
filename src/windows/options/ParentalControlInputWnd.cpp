/*
 * Adds a middle button to the usual input dialog, and lets the caller set its caption and hide the
 * typed text at each showing.
 */
#include "windows/options/ParentalControlInputWnd.h"

void ParentalControlInputWnd::Build(Ui ui) {
  InputWnd::Build(ui);
  _card.Width(Theme::WideCard);
  _middleButton = _buttons.Button("Middle", {}, [this] { OnClosed(Result::MiddleButton); });
  // The middle button was added last, so this moves the cancel button behind it again.
  _cancelButton.MoveToEnd();
}

Answer<InputWnd::Entry> ParentalControlInputWnd::ShowWnd(Caption wndName, Caption message, std::string_view inputText,
                                                         Caption leftBtn, Caption rightBtn, Caption middleButton,
                                                         bool isPassword) {
  _middleButton.Set(std::move(middleButton));
  return Show(std::move(wndName), std::move(message), inputText, std::move(leftBtn), std::move(rightBtn),
              {.isPassword = isPassword, .focus = false});
}
