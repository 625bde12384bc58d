#include "storage/SaveFailureText.h"

#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"

const char* RemedyOf(const std::exception& error) {
  if (dynamic_cast<const DiskFullError*>(&error)) return "Constants.Errors.DiskFull";
  if (dynamic_cast<const AccessDeniedError*>(&error)) return "Constants.Messages.UnauthorizedAccessError";
  return nullptr;
}

std::string SaveFailureText(const std::exception& error) {
  using LanguageWrapper::Get;
  const char* remedy = RemedyOf(error);
  return Get("Constants.Errors.WorldNotSaved") + (remedy ? " " + Get(remedy) : "");
}
