// The clock on the player's wall.
#pragma once

#include <ctime>

// How far it is ahead of UTC now; negative west of Greenwich.
inline long SecondsAheadOfUtc() {
  const time_t now = std::time(nullptr);
  tm local{};
  localtime_r(&now, &local);
  return local.tm_gmtoff;
}
