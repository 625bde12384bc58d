#include "hud/toolbox/Palette.h"

#include <algorithm>
#include <cmath>

Palette& Palette::Make(const Ui& parent, std::string name, int slots) {
  const Ui list = parent.ScrollCells(std::move(name), Vector2(Theme::SmallestTouch)).Gap(Theme::SmallGap).Flex();
  Palette& palette = *list.Add<Palette>();
  palette._list = list;
  for (int i = 0; i < slots; i++) palette._toolButtons.push_back(&ToolBtn::Make(list, fmt::format("{:03}", i)));
  palette.Listen(list.GetWidget().SizeChanged, [&palette] { palette.Layout(); });
  return palette;
}

void Palette::Show(std::span<const SharedStack> stacks) {
  for (size_t i = 0; i < _toolButtons.size(); i++) _toolButtons[i]->Init(i < stacks.size() ? stacks[i] : nullptr);
}

// Cells may be a little oblong to fill the room, and a last line that is full is worth slightly smaller ones.
void Palette::Layout() {
  constexpr float kGap = Theme::SmallGap, kMostOblong = 1.4f, kWorthOfFullLines = 1.05f;
  const Vector2 room = _list.GetWidget().Size() + kGap;
  const float smallest = std::max(Theme::SmallestSlot, Theme::SmallestTouch / Object().Scale().x);
  const int slots = int(_toolButtons.size());
  int columns = 0;
  float best = 0;
  for (int across = 1; across <= slots; across++) {
    const Vector2 cell = glm::floor(room / Vector2(across, (slots + across - 1) / across) - kGap);
    const float side = std::min(cell.x, cell.y), worth = side * (slots % across == 0 ? kWorthOfFullLines : 1);
    if (side < smallest || worth < best) continue;
    best = worth;
    columns = across;
    _cellSize = glm::min(cell, std::floor(side * kMostOblong));
  }
  if (columns == 0) {
    const float besideBar = room.x - Theme::Gap;
    columns = std::max(1, int(besideBar / (Theme::SmallestTouch + kGap)));
    _cellSize = Vector2(std::max(Theme::SmallestTouch, std::floor(besideBar / float(columns) - kGap)));
  }
  _list.Inside().Find<CellGrid>()->SetCells(_cellSize, columns);
}
