// Texts in UTF-8, as players type them and translators write them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace StringUtils {

// Puts arguments into a text: "{0} of {1}". Arguments are data, never read as placeholders; a placeholder without an
// argument stays as written.
std::string FormatTexts(std::string_view format, const std::vector<std::string>& arguments);
template <typename... Args>
std::string Format(std::string_view format, const Args&... args) {
  auto toText = [](const auto& value) {
    if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>) {
      return std::to_string(value);
    } else {
      return std::string(value);
    }
  };
  return FormatTexts(format, {toText(args)...});
}

// Without blanks at both ends.
std::string_view Trim(std::string_view text);

// ---- Letters ----

// Latin, Greek and Cyrillic letters; all others stay.
std::string ToLower(std::string_view text);
std::string FirstLetterToUpper(std::string_view text);

// A space at each border between words: "MainMenu_PreATTText" gives "Main Menu _ Pre ATT Text".
std::string SplitByCapitalLetter(std::string_view text);

// The text in 16-bit units: the limits of inputs count these.
std::u16string ToUtf16(std::string_view text);

bool IsStringAlphanumeric(std::string_view text);  // A to Z, a to z, 0 to 9
bool IsASCIIString(std::string_view text);

// ---- Names, addresses and lists ----

// Whether a world or a room may have this name: it becomes a folder's.
bool IsAllowedName(std::string_view name);

// Whether it is a complete web address, with its scheme.
bool IsValidURL(std::string_view text);

// Numbers with "-" between them, so none may be negative. Parts that are no numbers are dropped.
std::string ToHyphenSeparatedString(const std::vector<int64_t>& numbers);
std::vector<int64_t> FromHyphenSeparatedStringToList(std::string_view text);

}  // namespace StringUtils
