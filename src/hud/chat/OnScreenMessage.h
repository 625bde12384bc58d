// One line of the chat or of the notices.
#pragma once

#include <string>
#include <string_view>

#include "engine/interface/Stack.h"
#include "ui/Ui.h"

class OnScreenMessage : public Stack {
 public:
  // The alignment is that of the text: 0 left, 1 right.
  OnScreenMessage(float alignment, int maxLines);

  // Its object is named after the id.
  void Init(std::string_view text, int id, Color color);
  int Id() const { return _id; }
  const std::string& Text() const { return _label->Text(); }  // without marks
  Color TextColor() const { return _label->TextColor(); }

  // From now on the sender's name, in a line that has one, is a button. For a thumb's sake it also covers the lines
  // around, so all names have to do the same.
  UIButtonAdv& AddNameButton();

  double HideTime = 0;  // of a notice, in frame time

  void OnCreated() override;

 protected:
  void ArrangeChildren() override;

 private:
  const float _alignment;
  const int _maxLines;
  Control<UILabelAdvanced> _label;
  Control<UIButtonAdv> _nameButton;
  size_t _nameLength = 0;  // bytes
  int _id = 0;
};
