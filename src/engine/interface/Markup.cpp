#include "engine/interface/Markup.h"

#include <charconv>

namespace {

constexpr char kLiteralBegins = '\x02', kLiteralEnds = '\x03';
constexpr std::string_view kColorMark = "[RRGGBB]";

std::optional<Color> ReadColor(std::string_view text) {
  if (text.size() < kColorMark.size() || text[0] != '[' || text[7] != ']') return {};
  uint32_t value = 0;
  if (std::from_chars(&text[1], &text[7], value, 16).ptr != &text[7]) return {};
  return Color{uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value), 255};
}

}  // namespace

void MarkedText::Read(std::string_view marked) {
  plain.clear();
  spans.clear();
  std::vector<Color> colors;
  bool isLiteral = false, isUnderlined = false;
  const auto take = [&](std::string_view mark) {
    const bool isThere = marked.starts_with(mark);
    if (isThere) marked.remove_prefix(mark.size());
    return isThere;
  };
  const auto takeMark = [&] {
    if (const std::optional<Color> color = ReadColor(marked)) {
      colors.push_back(*color);
      marked.remove_prefix(kColorMark.size());
    } else if (take("[-]")) {
      if (!colors.empty()) colors.pop_back();
    } else if (take("[u]")) {
      isUnderlined = true;
    } else if (take("[/u]")) {
      isUnderlined = false;
    } else {
      return false;
    }
    return true;
  };

  while (!marked.empty()) {
    const char next = marked[0];
    if (next == '[' && !isLiteral && takeMark()) {
      spans.push_back({plain.size(), colors.empty() ? std::nullopt : std::optional(colors.back()), isUnderlined});
      continue;
    }
    if (next == kLiteralBegins || next == kLiteralEnds) {
      isLiteral = next == kLiteralBegins;
    } else {
      plain += next;
    }
    marked.remove_prefix(1);
  }
}

std::string MarkedText::Literal(std::string_view text) {
  std::string literal(text);
  std::erase_if(literal, [](char character) { return character == kLiteralBegins || character == kLiteralEnds; });
  return kLiteralBegins + literal + kLiteralEnds;
}
