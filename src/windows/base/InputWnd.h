// A dialog with a field.
//
//   const InputWnd::Entry entry = co_await _input.Show(title, {}, oldName, Ok(), Cancel(), {.maxChars = 16});
//   if (entry.result == Result::LeftButton) Rename(entry.text);
//
// It checks nothing but the length: the owner judges the text, and may show the window again with SetPrevText.
#pragma once

#include <string>

#include "windows/base/DefaultWnd.h"

struct InputOptions {
  int maxChars = 0;  // 0 is no limit
  KeyboardType keyboardType = KeyboardType::Default;
  bool isPassword = false;
  bool focus = true;
  bool multiLine = false;  // never for a password
};

class InputWnd : public DialogWnd {
 public:
  struct Entry {
    Result result;
    std::string text;
  };

  Event<Result, const std::string&> Closed;  // in place of DefaultWnd's

  using Window::Show;
  Answer<Entry> Show(Caption wndName, Caption message, std::string_view inputText, Caption leftBtn, Caption rightBtn,
                     InputOptions options = {});
  // With the field as it was.
  Answer<Entry> Show(Caption label, Caption message, float scale = 1);

  InputField& Input() const { return *_input; }
  void SetFocusOnInput(bool focus);  // a moment later
  void SetPrevText();                // what the field held when the window last closed

  void OnCreated() override;
  void OnDisabled() override;

 protected:
  void BuildContent(Ui content) override;  // the message and the field
  void OnClosed(Result result) override;
  virtual void OnInputSelect(bool /*isSelected*/) {}
  virtual void OnBannerCoverShowenChanged(bool isShown);  // a little smaller while there is a banner

  Control<InputField> _input;

 private:
  Question<Entry> _entry;
  std::string _prevText;
  Subscription _banner;
};

// The same with a tick box.
class InputCheckboxWnd : public InputWnd {
 public:
  bool Checked() const { return _checkbox->IsOn(); }
  void SetChecked(bool checked) { _checkbox->SetOn(checked); }
  void SetCheckboxCaption(Caption caption) { _checkbox.Set(std::move(caption)); }

 protected:
  void BuildContent(Ui content) override;

 private:
  Control<Toggle> _checkbox;
};
