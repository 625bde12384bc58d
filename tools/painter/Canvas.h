#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "Colour.h"

// What is painted with: a ramp and one of its tones. Without a ramp it shades what is already there by `tone`; with
// alpha 0 it wipes it away.
struct Ink {
  const Ramp* ramp = nullptr;
  int tone = 0;
  uint8_t alpha = 255;
};

// One picture while it is painted: texels that remember their ramp, so that light and shadow can be added later and
// still fall into tones of the same colour.
//
// A canvas wraps: what leaves it on the right comes in on the left. So whatever pattern is painted on a block joins
// with itself on all sides. After `Frame` everything is measured from the frame's corner and cut at its edges.
class Canvas {
 public:
  Canvas(int width, int height);

  // Confines painting to a part of the canvas, or to the whole of it again.
  void Frame(int x, int y, int width, int height);
  void WholeFrame();
  bool IsWhole() const { return _width == _fullWidth && _height == _fullHeight; }
  int Width() const { return _width; }
  int Height() const { return _height; }

  // Lets paint hold only where exactly this ink lies, as a pattern on cloth; without one, everywhere again.
  void PaintOnlyOver(std::optional<Ink> ground) { _ground = ground; }

  // The texel there, or nothing outside a frame. A texel without ramp is clear.
  Ink* At(int x, int y);
  void Paint(int x, int y, Ink ink);

  Colour ColourAt(int x, int y);

 private:
  int _fullWidth, _fullHeight;
  int _left = 0, _top = 0, _width, _height;
  std::vector<Ink> _texels;
  std::optional<Ink> _ground;
};

// A finished picture.
struct Image {
  Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}
  Colour& At(int x, int y) { return pixels[size_t(y) * width + x]; }
  const Colour& At(int x, int y) const { return pixels[size_t(y) * width + x]; }

  int width, height;
  std::vector<Colour> pixels;
};
