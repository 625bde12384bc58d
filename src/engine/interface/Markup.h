// Colours and underlines inside a text: "[f2b33d]gold[-] and [u]a link[/u]". All other brackets are text.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Maths.h"

struct MarkedText {
  // Holds from a byte of the plain text up to the next span.
  struct Span {
    size_t begin = 0;
    std::optional<Color> color;
    bool isUnderlined = false;
  };

  std::string plain;
  std::vector<Span> spans;  // none without marks

  void Read(std::string_view marked);
  // Wraps words so that nothing in them is read as a mark, nor as a part of one.
  static std::string Literal(std::string_view text);
};
