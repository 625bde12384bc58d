#include "core/text/StringUtils.h"

#include <algorithm>
#include <charconv>

#include "engine/drawing/Font.h"

namespace {

bool IsCapital(char letter) {
  return letter >= 'A' && letter <= 'Z';
}
bool IsLatin(char letter) {
  return IsCapital(letter) || (letter >= 'a' && letter <= 'z');
}
bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}

bool IsIn(char32_t character, std::initializer_list<std::pair<char32_t, char32_t>> ranges) {
  return std::any_of(ranges.begin(), ranges.end(),
                     [=](const auto& range) { return character >= range.first && character <= range.second; });
}

char32_t ToSmall(char32_t character) {
  constexpr char32_t kFirstWithAccent = 0xC0;  // most come before it, and sorting thousands of names asks for millions
  if (character < kFirstWithAccent) return character >= 'A' && character <= 'Z' ? character + 32 : character;
  // In the old alphabets all capitals come first; later letters were added in pairs.
  if (IsIn(character, {{0xC0, 0xD6}, {0xD8, 0xDE}, {0x391, 0x3A1}, {0x3A3, 0x3AB}, {0x410, 0x42F}})) {
    return character + 32;
  }
  if (IsIn(character, {{0x400, 0x40F}})) return character + 80;
  if (IsIn(character, {{0x100, 0x137}, {0x14A, 0x177}, {0x460, 0x481}, {0x48A, 0x4BF}, {0x4D0, 0x52F}}))
    return character | 1;
  if (IsIn(character, {{0x139, 0x148}, {0x179, 0x17E}, {0x4C1, 0x4CE}})) return character + (character & 1);
  return character;
}

char32_t ToCapital(char32_t character) {
  for (char32_t distance : {32, 80, 1}) {
    if (character > distance && ToSmall(character - distance) == character) return character - distance;
  }
  return character;
}

void Append(std::string& text, char32_t character) {
  if (character < 0x80) {
    text += static_cast<char>(character);
    return;
  }
  constexpr char32_t kFirstBytes[]{0, 0xC0, 0xE0, 0xF0};
  int followers = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  text += static_cast<char>(kFirstBytes[followers] | character >> (6 * followers));
  while (followers-- > 0) text += static_cast<char>(0x80 | (character >> (6 * followers) & 0x3F));
}

template <typename Action>
void ForEachPart(std::string_view text, char separator, Action action) {
  while (!text.empty()) {
    size_t end = std::min(text.find(separator), text.size());
    action(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

}  // namespace

std::string StringUtils::FormatTexts(std::string_view format, const std::vector<std::string>& arguments) {
  std::string text;
  while (!format.empty()) {
    size_t begin = std::min(format.find('{'), format.size());
    text += format.substr(0, begin);
    format.remove_prefix(begin);

    size_t index = 0;
    const char* end = format.data() + format.size();
    auto [rest, error] = std::from_chars(format.data() + !format.empty(), end, index);
    if (error == std::errc() && rest < end && *rest == '}' && index < arguments.size()) {
      text += arguments[index];
      format.remove_prefix(static_cast<size_t>(rest + 1 - format.data()));
    } else if (!format.empty()) {
      text += '{';
      format.remove_prefix(1);
    }
  }
  return text;
}

std::string_view StringUtils::Trim(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  size_t begin = text.find_first_not_of(kBlanks);
  return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(kBlanks) + 1 - begin);
}

std::string StringUtils::ToLower(std::string_view text) {
  std::string lower;
  for (size_t at = 0; at < text.size();) Append(lower, ToSmall(NextCharacter(text, at)));
  return lower;
}

std::string StringUtils::FirstLetterToUpper(std::string_view text) {
  if (text.empty()) return "";
  size_t at = 0;
  std::string upper;
  Append(upper, ToCapital(NextCharacter(text, at)));
  return upper.append(text.substr(at));
}

std::string StringUtils::SplitByCapitalLetter(std::string_view text) {
  std::string split;
  for (size_t i = 0; i < text.size(); ++i) {
    char before = i > 0 ? text[i - 1] : ' ', letter = text[i], after = i + 1 < text.size() ? text[i + 1] : ' ';
    bool isLastCapital = IsCapital(before) && IsCapital(letter) && IsLatin(after) && !IsCapital(after);
    bool isFirstCapital = !IsCapital(before) && IsCapital(letter);
    bool isEndOfLetters = IsLatin(before) && !IsLatin(letter);
    if (i > 0 && (isLastCapital || isFirstCapital || isEndOfLetters)) split += ' ';
    split += letter;
  }
  return split;
}

std::u16string StringUtils::ToUtf16(std::string_view text) {
  std::u16string units;
  for (size_t at = 0; at < text.size();) {
    char32_t character = NextCharacter(text, at);
    if (character < 0x10000) {
      units += static_cast<char16_t>(character);
    } else {
      units += static_cast<char16_t>(0xD7C0 + (character >> 10));
      units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
    }
  }
  return units;
}

bool StringUtils::IsStringAlphanumeric(std::string_view text) {
  return std::all_of(text.begin(), text.end(), [](char letter) { return IsLatin(letter) || IsDigit(letter); });
}

bool StringUtils::IsASCIIString(std::string_view text) {
  return std::all_of(text.begin(), text.end(), [](char letter) { return static_cast<unsigned char>(letter) < 0x80; });
}

bool StringUtils::IsAllowedName(std::string_view name) {
  constexpr std::string_view kDeniedChars = "<>:\"/\\|?*";
  // "screen.png" is the picture of a world that has no folder yet.
  if (name.empty() || name == "." || name == ".." || name == "screen.png") return false;
  return std::none_of(name.begin(), name.end(), [=](char letter) {
    return static_cast<unsigned char>(letter) < ' ' || letter == 0x7F || kDeniedChars.find(letter) != std::string::npos;
  });
}

// Each % is followed by two hexadecimal digits.
static bool AreEscapesWhole(std::string_view text) {
  for (size_t at = text.find('%'); at != std::string_view::npos; at = text.find('%', at + 1)) {
    const std::string_view digits = text.substr(at + 1, 2);
    if (digits.size() < 2 || digits.find_first_not_of("0123456789abcdefABCDEF") != std::string_view::npos) return false;
  }
  return true;
}

// "user@host:80" or "[::1]:80"; only the host must be there.
static bool IsAuthority(std::string_view text) {
  constexpr size_t kNone = std::string_view::npos;
  if (const size_t at = text.rfind('@'); at != kNone) text.remove_prefix(at + 1);
  const bool isBracketed = text.starts_with('[');
  const size_t end = isBracketed ? text.find_first_not_of("0123456789abcdefABCDEF:.", 1) : text.find_first_of(":[]");
  if (isBracketed && (end == kNone || end == 1 || text[end] != ']')) return false;
  const std::string_view host = text.substr(0, isBracketed ? end + 1 : end), port = text.substr(host.size());
  return !host.empty() && (port.empty() || (port[0] == ':' && port.find_first_not_of("0123456789", 1) == kNone));
}

bool StringUtils::IsValidURL(std::string_view text) {
  size_t colon = text.find(':');
  if (colon == std::string::npos || colon + 1 == text.size() || !IsLatin(text[0])) return false;
  if (!AreEscapesWhole(text)) return false;
  if (text.substr(colon).starts_with("://") && !text.starts_with("file:///")) {
    const std::string_view rest = text.substr(colon + 3);
    if (!IsAuthority(rest.substr(0, rest.find_first_of("/?#")))) return false;
  }
  auto isInScheme = [](char letter) {
    return IsLatin(letter) || IsDigit(letter) || letter == '+' || letter == '-' || letter == '.';
  };
  auto isInAddress = [](char letter) {
    return letter > ' ' && letter < 0x7F && std::string_view("<>\"{}|\\^`").find(letter) == std::string::npos;
  };
  return std::all_of(text.begin(), text.begin() + static_cast<ptrdiff_t>(colon), isInScheme) &&
         std::all_of(text.begin() + static_cast<ptrdiff_t>(colon), text.end(), isInAddress);
}

std::string StringUtils::ToHyphenSeparatedString(const std::vector<int64_t>& numbers) {
  std::string text;
  for (int64_t number : numbers) text += (text.empty() ? "" : "-") + std::to_string(number);
  return text;
}

std::vector<int64_t> StringUtils::FromHyphenSeparatedStringToList(std::string_view text) {
  std::vector<int64_t> numbers;
  ForEachPart(text, '-', [&](std::string_view part) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    if (!part.empty() && error == std::errc() && end == part.data() + part.size()) numbers.push_back(number);
  });
  return numbers;
}
