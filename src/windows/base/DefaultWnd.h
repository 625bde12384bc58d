// A card with a title, content, a left button (the main one) and a right one: what all dialogs are.
//
//   if (co_await _dialog.Show(Term("Delete_Title"), Term("Delete_Text")) == DefaultWnd::Result::LeftButton) ...
//
// The answer that Show returns is given once, after the window has hidden; see Answer.h. A window that is hidden or
// shown anew without having closed gives none. A kind of one's own overrides BuildContent.
#pragma once

#include "ui/Window.h"

class DefaultWnd : public Window {
 public:
  // Return is the left button. The back key is none of them: most take it as a cancel.
  enum class Result { LeftButton, RightButton, MiddleButton, Back };

  Event<Result> Closed;
  bool HideOnClose = true;
  bool ChangeSize = false;  // half as large on tablets and desktops

  // A button without a caption is hidden.
  Answer<Result> Show(Caption label, Caption leftBtn = Ok(), Caption rightBtn = Cancel());
  void Show() override;  // with the captions that it has
  void Hide() override;
  virtual void Close(Result result) { OnClosed(result); }
  void OnBack() override { OnClosed(Result::Back); }

  // Follows the last Show or Hide of any window of this family.
  static bool IsShowing();
  static void SetIsShowing(bool isShowing);

  // Switches it on or off, and nothing else.
  bool Enabled() const { return Object().IsSwitchedOn(); }
  void SetEnabled(bool enabled) { Object().SetActive(enabled); }

  static Caption Ok() { return Term("Common_OK"); }
  static Caption Cancel() { return Term("Common_CANCEL"); }

  void OnCreated() override;
  void OnDisabled() override;

 protected:
  // The card. A kind that builds something else sets the members below itself; all but the title may be missing.
  void Build(Ui ui) override;
  // Between title and buttons: a column, which scrolls when it must.
  virtual void BuildContent(Ui /*content*/) {}
  virtual void OnClosed(Result result);
  virtual void OnSubmit();  // Return in any of its fields

  Ui _card, _title, _buttons;
  Control<UIButtonAdv> _okButton, _cancelButton;  // their clicks close the window

 private:
  Question<Result> _question;
};

// A message and one button.
class MessageWnd : public DefaultWnd {
 public:
  using Window::Show;
  Answer<Result> Show(Caption wndName, Caption text, float scale = 1);

 protected:
  void BuildContent(Ui content) override;

 private:
  Ui _textLabel;
};

// A question and two buttons.
class DialogWnd : public DefaultWnd {
 public:
  using Window::Show;
  Answer<Result> Show(Caption label, Caption message, float scale = 1);
  Answer<Result> Show(Caption label, Caption message, Caption leftBtn, Caption rightBtn, float scale = 1);

 protected:
  void BuildContent(Ui content) override;

  Ui _message, _delimiter;  // both hidden while there is no message
};
