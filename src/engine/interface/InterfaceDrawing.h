// Draws the interface as the last layout arranged it. Part of Graphics.
#pragma once

#include <cstddef>
#include <vector>

class WidgetPainter;

class InterfaceDrawing {
 public:
  static void Draw();
  // Its first half, which needs no graphics driver.
  static const WidgetPainter& Collect();

 private:
  struct Figure;
  static std::vector<Figure> figures;

  static void Paint(WidgetPainter& painter);
  static void DrawBatches(const WidgetPainter& painter, size_t from, size_t to);
  static size_t DrawFigure(size_t first, size_t slice, size_t slices);
};
