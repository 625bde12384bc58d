/*
 * Tests a name for emptiness, then for its characters, then for bad words, and returns the term of
 * the first test that fails.
 */
#include "windows/base/PlayerName.h"

#include "core/text/BadWordFilter.h"
#include "core/text/StringUtils.h"

const char* FaultOfPlayerName(const std::string& name) {
  if (name.empty()) return "Constants.Messages.EnterNameLabel";
  if (!StringUtils::IsStringAlphanumeric(name)) return "Constants.Messages.EnglishOnly";
  if (BadWordFilter::Contains(name)) return "Constants.BanMessages.BadWordsInName";
  return nullptr;
}
