// The device's time zone.
#pragma once

#include <ctime>

// How far local time is ahead of UTC now; negative west of Greenwich.
inline long SecondsAheadOfUtc() {
  const time_t now = std::time(nullptr);
  tm local{};
  localtime_r(&now, &local);
  return local.tm_gmtoff;
}
