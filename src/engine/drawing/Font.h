// Letters as pictures, drawn sharp at each size on one shared texture. Signs that the font lacks come from a fallback
// font.
//
//   Font& font = Font::Default();
//   float width = font.Measure("Hello", 24);
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/Maths.h"

class Texture;

class Font {
 public:
  // The game's own font; made on the first call and kept for the process.
  static Font& Default();

  struct Glyph {
    Rectangle part;     // on the texture, in texels; empty for a blank
    Vector2 offset{0};  // from the pen on the base line to the picture's lower left corner
    float advance = 0;  // to the next pen
  };
  // At a size in pixels from line to line. The texture holds the letter in red and the letter with outline in green.
  const Glyph& Get(char32_t sign, int pixels);

  float Ascent(int pixels);
  int OutlineWidth(int pixels) const;  // pixels on each side

  void BindTexture();
  // Grows when the texture was cleared to make room: rectangles from before are no longer right.
  uint32_t Generation() const;

 private:
  Font();
  ~Font();
  struct Data;
  std::unique_ptr<Data> _data;
};
