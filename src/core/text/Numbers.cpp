#include "core/text/Numbers.h"

#include <cmath>
#include <locale>
#include <sstream>
#include <string>

#include "core/text/StringUtils.h"
#include "engine/Errors.h"

namespace {

template <typename Number>
std::optional<Number> TryParse(std::string_view text) {
  std::istringstream stream{std::string(StringUtils::Trim(text))};
  stream.imbue(std::locale::classic());
  Number number{};
  const bool isNumber = stream >> number && stream.eof() && std::isfinite(number);  // phones' libraries read "nan", too
  return isNumber ? std::optional(number) : std::nullopt;
}

template <typename Number>
Number Parse(std::string_view text) {
  const std::optional<Number> number = TryParse<Number>(text);
  if (!number) throw ArgumentError("text", "Not a number: " + std::string(text));
  return *number;
}

}  // namespace

int ParseInt(std::string_view text) {
  return Parse<int>(text);
}

float ParseFloat(std::string_view text) {
  return Parse<float>(text);
}

std::optional<int> TryParseInt(std::string_view text) {
  return TryParse<int>(text);
}
