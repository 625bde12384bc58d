// A text that the player types. A click selects the field and sets the caret; while one is selected, all keys but
// Escape are text. Arrows, Home, End, Backspace and Delete edit, Tab goes to the window's next field, Return submits
// unless it is to break the line.
#pragma once

#include <string>
#include <string_view>

#include "engine/interface/Pointer.h"
#include "engine/interface/Sprite.h"
#include "ui/UILabelAdvanced.h"

struct Typed;

enum class KeyboardType {
  Default,
  ASCIICapable,
  NumbersAndPunctuation,
  URL,
  NumberPad,
  PhonePad,
  NamePhonePad,
  EmailAddress
};

class InputField : public Touchable {
 public:
  InputField(Label& text, UILabelAdvanced& hint, Sprite& caret) : _label(text), _hint(hint), _caret(caret) {}

  const std::string& Text() const { return _text; }
  void SetText(std::string_view text);  // cut at the limit; inside Changed it raises nothing
  Event<bool> SelectedChanged;
  Event<const std::string&> Changed;
  Event<> Submitted;  // by Return, also with several lines
  bool ReturnBreaksLine = false;

  void SetHint(Caption hint) { _hint.Set(std::move(hint)); }
  void SetLimit(int characters);  // not bytes; 0 is no limit
  void SetPassword(bool isPassword);
  void SetLines(int lines);  // that are seen: with more than one the text wraps
  KeyboardType Keyboard = KeyboardType::Default;
  Label& GetLabel() const { return _label; }

  bool IsSelected() const { return Selected() == this; }
  void Select();
  void SelectSoon();  // for a window that a key has just opened: that key is not typed
  void Deselect();
  static InputField* Selected();

  void OnCreated() override;
  void OnInput() override;
  void OnLateFrame() override;
  void OnDisabled() override { Deselect(); }
  void OnClick() override;

 private:
  void Take(const Typed& typed);
  void Replace(size_t begin, size_t end, std::string_view text);
  void MoveCaret(size_t index);
  void MoveCaretByLines(int lines);
  void SelectNext();
  void ShowText();
  size_t ToShown(size_t index) const;
  size_t FromShown(size_t index) const;

  Label& _label;
  UILabelAdvanced& _hint;
  Sprite& _caret;
  std::string _text;
  size_t _caretIndex = 0;  // a byte
  int _limit = 0, _lines = 1;
  float _oneLineHeight = 0, _scrolled = 0;
  double _caretMoved = 0;
  int64_t _selectedInFrame = -1;
  bool _isPassword = false, _isRaisingChanged = false;
};
