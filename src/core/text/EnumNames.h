// Enumerators read from documents, by a table of their names.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "core/log/SLogger.h"
#include "core/text/StringUtils.h"

template <typename Enum>
struct EnumName {
  std::string_view name;
  Enum value;
};

// The value of a name, whatever its case, or of its number; blanks around it don't matter. What is neither is logged
// and gives the other value.
template <typename Enum, size_t Count>
Enum EnumTryParse(std::string_view text, Enum otherwise, const EnumName<Enum> (&names)[Count],
                  std::string_view typeName) {
  std::string wanted = StringUtils::ToLower(StringUtils::Trim(text));
  for (const EnumName<Enum>& named : names) {
    if (wanted == StringUtils::ToLower(named.name)) return named.value;
    if (wanted == std::to_string(static_cast<std::underlying_type_t<Enum>>(named.value))) return named.value;
  }
  SLogger::LogWarning(LogComponents::Ads,
                      StringUtils::Format("{0} is not found in {1}", StringUtils::Trim(text), typeName));
  return otherwise;
}
