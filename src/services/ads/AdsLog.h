// A line in the log of the ads.
#pragma once

#include <string_view>
#include <utility>

#include <fmt/format.h>

#include "core/log/SLogger.h"

template <typename... Args>
void LogAds(fmt::format_string<Args...> format, Args&&... args) {
  if (!SLogger::WouldWrite(LogComponents::Ads, false)) return;
  SLogger::Log(LogComponents::Ads, fmt::format(format, std::forward<Args>(args)...));
}

// As the log spells flags.
inline std::string_view TrueOrFalse(bool flag) {
  return flag ? "True" : "False";
}
