/*
 * Tests a name against three rules in order and returns the term of the first it breaks, or null.
 */
#include "core/text/WorldName.h"

#include "core/text/StringUtils.h"

const char* FaultOfWorldName(std::string_view name) {
  if (name.empty()) return "LangResources.Messages.PleaseEnterWorldName";
  if (!StringUtils::IsASCIIString(name)) return "Constants.Messages.EnglishOnly";
  if (!StringUtils::IsAllowedName(name)) return "Constants.Messages.SpecialCharacter";
  return nullptr;
}
