#include "hud/toolbox/Palette.h"

#include <algorithm>
#include <cmath>

Palette& Palette::Make(const Ui& parent, std::string name, int slots) {
  const Ui list = parent.ScrollCells(std::move(name), Vector2(Theme::SmallestTouch)).Gap(Theme::SmallGap).Flex();
  Palette& palette = *list.Add<Palette>();
  palette._list = list;
  palette._roomFor = slots;
  for (int i = 0; i < slots; i++) palette._toolButtons.push_back(&ToolBtn::Make(list, fmt::format("{:03}", i)));
  palette.Listen(list.GetWidget().SizeChanged, [&palette] { palette.Layout(); });
  return palette;
}

void Palette::Show(std::span<const SharedStack> stacks) {
  for (size_t i = 0; i < _toolButtons.size(); i++) _toolButtons[i]->Init(i < stacks.size() ? stacks[i] : nullptr);
}

void Palette::Layout() {
  constexpr float kGap = Theme::SmallGap;
  const Vector2 room = _list.GetWidget().Size() + kGap;
  int columns = 0;
  _cellSize = 0;
  for (int across = 1; across <= _roomFor; across++) {
    const Vector2 cell = room / Vector2(across, (_roomFor + across - 1) / across) - kGap;
    const float size = std::floor(std::min(cell.x, cell.y));
    if (size >= _cellSize) _cellSize = size, columns = across;
  }
  if (_cellSize < Theme::SmallestTouch) {
    const float besideBar = room.x - Theme::Gap;
    columns = std::max(1, int(besideBar / (Theme::SmallestTouch + kGap)));
    _cellSize = std::max(Theme::SmallestTouch, std::floor(besideBar / float(columns) - kGap));
  }
  _list.Inside().Find<CellGrid>()->SetCells(Vector2(_cellSize), columns);
}
