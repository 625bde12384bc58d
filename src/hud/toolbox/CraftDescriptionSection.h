// What a recipe is good for, in the room that is left of a column. A long text scrolls.
#pragma once

#include "ui/Ui.h"

class CraftDescriptionSection {
 public:
  CraftDescriptionSection() = default;
  explicit CraftDescriptionSection(const Ui& column)
      : _list(column.ScrollColumn("Description").Flex()), _text(_list.Text("Text").TextSize(Theme::SmallText)) {}

  const Ui& Background() const { return _list; }
  const std::string& Text() const { return _text->Text(); }
  void SetText(Caption text) {
    if (text.Text() == Text()) return;
    _text.Set(std::move(text));
    _list->ResetPosition();
  }
  void Clear() { SetText({}); }

 private:
  Control<UIScrollViewAdv> _list;
  Control<UILabelAdvanced> _text;
};
