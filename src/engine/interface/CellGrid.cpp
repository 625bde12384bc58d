/*
 * Lays out the children that can be arranged in rows of equal cells. Columns and cell width are
 * derived from the grid's width whenever they are needed, so measuring, sizing and arranging must
 * all go through ColumnsAt and CellAt to agree. The setters only ask for a new arrangement; the
 * children move when ArrangeChildren runs.
 */
#include "engine/interface/CellGrid.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

void CellGrid::SetCells(Vector2 cell, int columns) {
  _cell = cell;
  _columns = columns;
  NeedsArranging();
}

void CellGrid::SetGap(float gap) {
  _gap = gap;
  NeedsArranging();
}

int CellGrid::ColumnsAt(float width) const {
  constexpr float kRounding = 0.01f;
  if (_columns > 0) return _columns;
  // A row of n cells has n - 1 gaps, so one gap is added to the width: 350 with cells of 100 and
  // gaps of 10 gives 360 / 110, which is 3 columns. The rounding saves a column that an inexact
  // width would lose.
  return _cell.x > 0 ? std::max(1, int((width + _gap + kRounding) / (_cell.x + _gap))) : 1;
}

Vector2 CellGrid::CellAt(float width) const {
  return {_cell.x > 0 ? _cell.x : (width + _gap) / float(ColumnsAt(width)) - _gap, _cell.y};
}

// Width that is left over lies on both sides.
void CellGrid::SetSize(Vector2 size) {
  Widget::SetSize(size);
  if (size.x <= 0 || size.y <= 0) return;
  const Vector2 cell = CellAt(size.x);
  // In the same example 30 are left over, so the first cell's centre lies (30 + 100) / 2 = 65 from
  // the left.
  const float unused = size.x + _gap - float(ColumnsAt(size.x)) * (cell.x + _gap);
  _pivot = Vector2((unused + cell.x) / 2, size.y - cell.y / 2) / size;
}

Measure CellGrid::MeasureContent(float width) {
  int count = 0;
  for (const SceneObject* child : Object().Children()) count += Arrangeable(*child) != nullptr;
  const int columns = ColumnsAt(width);
  const Vector2 cells(columns, (count + columns - 1) / columns);
  const Vector2 size = glm::max(cells * (CellAt(width) + _gap) - _gap, 0.0f);
  return {size, size.y};
}

void CellGrid::ArrangeChildren() {
  const Vector2 cell = CellAt(Size().x);
  const int columns = Columns();
  int index = 0;
  for (const SceneObject* child : Object().Children()) {
    Widget* widget = Arrangeable(*child);
    if (!widget) continue;
    const Vector2 corner = Vector2(index % columns, -(index / columns)) * (cell + _gap) - cell / 2.0f;
    widget->PlaceIn({corner.x, corner.y, cell.x, cell.y});
    index++;
  }
}
