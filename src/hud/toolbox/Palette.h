// A grid of slots that takes all the room that is left in its row or column. Its cells are as large as they can be with
// all of them in sight; when even the smallest are too many, it scrolls.
//
//   Palette& palette = Palette::Make(content, "Palette", 36);    // its slots are named "000" to "035"
//   palette.Show(chest.Contents());
#pragma once

#include <span>
#include <string>
#include <vector>

#include "hud/toolbox/ToolBtn.h"

class Palette : public Component {
 public:
  static Palette& Make(const Ui& parent, std::string name, int slots);

  // Each slot shows the stack at its place; those beyond are cleared.
  void Show(std::span<const SharedStack> stacks);
  const std::vector<ToolBtn*>& ToolButtons() const { return _toolButtons; }
  void Reset() { _list->ResetPosition(); }  // scrolls back

  Vector2 CellSize() const { return _cellSize; }

  // Hears an event of all its slots: `ListenToSlots(&ToolBtn::Clicked, [](ToolBtn& slot) { ... })`.
  template <typename Handler, typename... Args>
  void ListenToSlots(Event<ToolBtn&, Args...> ToolBtn::*event, Handler handler) {
    for (ToolBtn* button : _toolButtons) Listen(button->*event, handler);
  }

 private:
  void Layout();

  Control<UIScrollViewAdv> _list;
  std::vector<ToolBtn*> _toolButtons;
  Vector2 _cellSize{0};
};
