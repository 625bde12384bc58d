/*
 * Builds the player's text for a failed save: DiskAdvice picks a language key by the exception's
 * dynamic type, so subclasses match too, and SaveFailureText appends its translation after a
 * space.
 */
#include "storage/SaveFailureText.h"

#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"

std::string SaveFailureText(const std::exception& error) {
  const std::string text = LanguageWrapper::Get("Constants.Errors.WorldNotSaved");
  const char* advice = DiskAdvice(error);
  return advice ? text + " " + LanguageWrapper::Get(advice) : text;
}

const char* DiskAdvice(const std::exception& error) {
  if (dynamic_cast<const DiskFullError*>(&error)) return "Constants.Errors.DiskFull";
  if (dynamic_cast<const AccessDeniedError*>(&error)) return "Constants.Messages.UnauthorizedAccessError";
  return nullptr;
}
