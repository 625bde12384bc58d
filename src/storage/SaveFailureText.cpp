#include "storage/SaveFailureText.h"

#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"

std::string SaveFailureText(const std::exception& error) {
  using LanguageWrapper::Get;
  std::string text = Get("Constants.Errors.WorldNotSaved");
  if (dynamic_cast<const DiskFullError*>(&error)) text += " " + Get("Constants.Errors.DiskFull");
  if (dynamic_cast<const AccessDeniedError*>(&error)) text += " " + Get("Constants.Messages.UnauthorizedAccessError");
  return text;
}
