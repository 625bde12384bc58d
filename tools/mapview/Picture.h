#pragma once

#include <filesystem>
#include <vector>

#include "engine/Maths.h"

// Pixels from the upper left corner, row by row.
class Picture {
 public:
  Picture(int width, int height) : _width(width), _height(height), _pixels(static_cast<size_t>(width) * height) {}

  int Width() const { return _width; }
  int Height() const { return _height; }

  // Red, green and blue from 0 to 1; more is cut.
  void Set(int x, int y, Vector3 colour);

  // Throws an IoError.
  void Save(const std::filesystem::path& file) const;

 private:
  int _width, _height;
  std::vector<Color> _pixels;
};
