#include "core/text/BadWordFilter.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "core/text/StringUtils.h"

namespace {

// clang-format off
constexpr std::string_view kWords[] = {
    "arse", "arsehole", "ass", "asshole", "bastard", "bitch", "bitches", "bollocks", "bullshit", "cock", "cunt",
    "dickhead", "fag", "faggot", "fuck", "fucked", "fucker", "fucking", "motherfucker", "nazi", "nigga", "nigger",
    "piss", "porn", "pussy", "rape", "retard", "shit", "shitty", "slut", "twat", "wanker", "whore",
};
// clang-format on

bool IsCapital(char character) {
  return character >= 'A' && character <= 'Z';
}
bool IsSmall(char character) {
  return character >= 'a' && character <= 'z';
}
// With the accented Latin letters, whose two bytes begin with C3 to C5, so that "cocké" is another word.
size_t LengthOfLetter(std::string_view text) {
  const auto first = static_cast<unsigned char>(text[0]);
  if (first >= 0xC3 && first <= 0xC5) return std::min<size_t>(2, text.size());
  return IsCapital(text[0]) || IsSmall(text[0]) ? 1 : 0;
}

// What stands between the brackets of a mark: a colour, a transparency, a style or the end of one.
bool IsMark(std::string_view inside) {
  if (inside.starts_with('/')) inside.remove_prefix(1);
  for (std::string_view style : {"-", "b", "i", "u", "s", "c", "sub", "sup"}) {
    if (inside == style) return true;
  }
  return (inside.size() == 2 || inside.size() == 6 || inside.size() == 8) &&
         std::ranges::all_of(inside, [](unsigned char character) { return std::isxdigit(character); });
}

std::string WithoutMarks(std::string_view text) {
  constexpr size_t kLongestMark = 10;
  std::string plain;
  while (!text.empty()) {
    const size_t end = text[0] == '[' ? text.substr(0, kLongestMark).find(']') : text.npos;
    const bool isMark = end != text.npos && IsMark(text.substr(1, end - 1));
    if (!isMark) plain += text[0];
    text.remove_prefix(isMark ? end + 1 : 1);
  }
  return plain;
}

bool IsListed(std::string_view word) {
  return std::ranges::find(kWords, StringUtils::ToLower(word)) != std::end(kWords);
}

bool HasListedPart(std::string_view word) {
  size_t start = 0;
  for (size_t i = 1; i <= word.size(); i++) {
    if (i < word.size() && !(IsSmall(word[i - 1]) && IsCapital(word[i]))) continue;
    if (IsListed(word.substr(start, i - start))) return true;
    start = i;
  }
  return false;
}

}  // namespace

bool BadWordFilter::Contains(std::string_view text) {
  const std::string plain = WithoutMarks(text);
  for (std::string_view rest = plain; !rest.empty();) {
    size_t length = 0;
    while (length < rest.size() && LengthOfLetter(rest.substr(length))) length += LengthOfLetter(rest.substr(length));
    const std::string_view word = rest.substr(0, length);
    if (IsListed(word) || HasListedPart(word)) return true;
    rest.remove_prefix(std::max<size_t>(length, 1));
  }
  return false;
}
