// Search and replace in a text.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// From left to right; what was put in is not searched again. An empty `from` is found nowhere.
inline std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to) {
  std::string replaced;
  for (size_t at = 0; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size())) {
    replaced.append(text.substr(0, at)).append(to);
  }
  return replaced.append(text);
}
