// Puts its children into cells of one size, line by line from the upper left. The first cell is centred on the grid's
// origin. Children that are switched off leave no gap.
#pragma once

#include "engine/interface/Widget.h"

class CellGrid : public Widget {
 public:
  // With 0 columns a line has as many cells as fit. With a cell width of 0 the columns share the grid's width.
  CellGrid(Vector2 cell, int columns, float gap) : Widget(cell), _cell(cell), _columns(columns), _gap(gap) {}

  void SetCells(Vector2 cell, int columns);
  void SetGap(float gap);
  int Columns() { return ColumnsAt(Size().x); }  // as it is laid out

  void SetSize(Vector2 size) override;

 protected:
  Measure MeasureContent(float width) override;
  void ArrangeChildren() override;

 private:
  int ColumnsAt(float width) const;
  Vector2 CellAt(float width) const;

  Vector2 _cell;
  int _columns;
  float _gap;
};
