// The game's fonts: letters (glyphs) as pictures, drawn sharp for each size on one shared texture. Characters that the
// first font lacks come from the next ones: Latin, then Cyrillic and Greek, then Chinese, Japanese and Korean.
//
//   for (size_t at = 0; at < text.size();) {
//     const Font::Letter& letter = Font::Default().Get(NextCharacter(text, at), 24);
//     ...
//     pen += letter.advance;
//   }
//
// Sizes are pixels from line to line. Works without drawing too: texts keep their widths. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/Maths.h"

class Font {
 public:
  static Font& Default();

  struct Letter {
    Rectangle part;  // on the texture, in texels; empty for a blank. Red is the letter, green the letter with outline
    Vector2 offset{0};  // from the pen on the base line to the picture's lower left corner
    float advance = 0;  // to the next pen
  };
  // Stays where it is until the letters are renewed.
  const Letter& Get(char32_t character, int lineHeight);

  bool Has(char32_t character);  // else it is an empty box

  float Width(std::string_view text, int lineHeight);
  // How high above the lower edge of its line a text stands.
  static float BaseLine(int lineHeight) { return float(lineHeight) * 0.25f; }

  // Draws the next triangles with the letters.
  void Bind(int unit = 0);
  // Rises when the texture was full and begun anew: parts from before are no longer right.
  uint32_t Renewals() const { return _renewals; }

  ~Font();

 private:
  struct Data;
  Font();

  std::unique_ptr<Data> _data;
  uint32_t _renewals = 0;
};

// The next character of a UTF-8 text; moves `at` behind it. A broken one reads as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);
