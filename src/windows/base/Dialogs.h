// The dialogs that all parts of a window share, or all flows over one scene. Each is made when it is first asked for.
//
//   class ShopWnd : public Window, protected Dialogs { ... };
//   co_await MessageWnd().Show(title, text);
//   Dialog(_priceWnd).Show();                // another kind
//   HideDialogs();                           // together with the window
//
// A window that only one flow shows belongs to that flow.
#pragma once

#include <utility>
#include <vector>

#include "windows/base/InputWnd.h"

class Dialogs {
 public:
  // Showing one anew ends the routine that awaited it.
  ::DialogWnd& DialogWnd() { return Dialog(_dialogWnd); }
  ::InputWnd& InputWnd() { return Dialog(_inputWnd); }
  ::MessageWnd& MessageWnd() { return Dialog(_messageWnd); }
  template <typename T, typename... Args>
  T& Dialog(Handle<T>& dialog, Args&&... args) {
    if (!dialog) _dialogs.emplace_back(&Window::MakeOnce(dialog, std::forward<Args>(args)...));
    return *dialog;
  }

  // They give no answer.
  void HideDialogs() {
    for (const Handle<Window>& dialog : _dialogs) Window::HideIfShown(dialog.Get());
  }

 private:
  Handle<::DialogWnd> _dialogWnd;
  Handle<::InputWnd> _inputWnd;
  Handle<::MessageWnd> _messageWnd;
  std::vector<Handle<Window>> _dialogs;
};
