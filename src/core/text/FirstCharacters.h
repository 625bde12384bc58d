// Shortens a text in UTF-8.
#pragma once

#include <cstddef>
#include <string_view>

// Counts as inputs do, in 16-bit units, and cuts through no character.
inline std::string_view FirstCharacters(std::string_view text, size_t count) {
  size_t units = 0;
  for (size_t i = 0; i < text.size(); i++) {
    const auto byte = static_cast<unsigned char>(text[i]);
    if ((byte & 0xC0) != 0x80) units += byte >= 0xF0 ? 2 : 1;
    if (units > count) return text.substr(0, i);
  }
  return text;
}
