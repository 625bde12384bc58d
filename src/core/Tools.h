// Small things that many use and that belong nowhere else.
#pragma once

#include <filesystem>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/SLogger.h"
#include "core/StringUtils.h"
#include "engine/Errors.h"
#include "engine/Interface.h"
#include "engine/Random.h"

namespace Tools {

// ---- The interface's margins, in its units ----

inline float SmallMargin() {
  return 0.00625f * Interface::Size().x;
}
inline float BigMargin() {
  return 2 * SmallMargin();
}

// ---- Chance ----

inline bool GetBoolWithProbability(float probability) {
  return Random::Float() <= probability;
}

// One of the items; an empty list is a MissingArgumentError.
template <typename Items>
decltype(auto) GetRandomItem(Items&& items) {
  if (std::empty(items)) throw MissingArgumentError("items", "List is empty");
  return items[static_cast<size_t>(Random::Int(0, static_cast<int>(std::size(items))))];
}

// ---- Angles ----

// Keeps an angle from 0 to 360 within so many degrees on either side of 0.
constexpr float ClampAngle(float angle, float limit) {
  if (angle > 180 && 360 - angle > limit) return 360 - limit;
  if (angle > limit && angle < 180 && angle < 360 - limit) return limit;
  return angle;
}

// ---- Names of enumerators ----

template <typename Enum>
struct Named {
  std::string_view name;
  Enum value;
};

// The value of a name, whatever its case, or of its number; blanks around it don't matter. What is neither is logged
// and gives the other value.
template <typename Enum, size_t Count>
Enum EnumTryParse(std::string_view text, Enum otherwise, const Named<Enum> (&names)[Count], std::string_view typeName) {
  std::string wanted = StringUtils::ToLower(StringUtils::Trim(text));
  for (const Named<Enum>& named : names) {
    if (wanted == StringUtils::ToLower(named.name)) return named.value;
    if (wanted == std::to_string(static_cast<std::underlying_type_t<Enum>>(named.value))) return named.value;
  }
  SLogger::LogWarning(LogComponents::Ads,
                      StringUtils::Format("{0} is not found in {1}", StringUtils::Trim(text), typeName));
  return otherwise;
}

// ---- Files ----

// Copies a folder with all below it, but only files whose names end in one of the texts. The old destination goes.
void CopyTo(const std::filesystem::path& source, const std::filesystem::path& destination,
            std::initializer_list<std::string_view> including);

}  // namespace Tools
