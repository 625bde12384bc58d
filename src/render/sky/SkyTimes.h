// When something stands in the sky, day after day:
//
//   constexpr SkyTimes kStars{{19, 0, 0}, {20, 0, 0}, {4, 0, 0}, {5, 0, 0}};
//   float brightness = kStars.ShareAt(now);
#pragma once

#include "core/TimeDate.h"

struct SkyTimes {
  TimeDate appears, shines, fades, leaves;

  // How much of it is there, from 0 to 1.
  constexpr float ShareAt(TimeDate time) const {
    const TimeDatePeriod comes(appears, shines, true), stays(shines, fades, true), goes(fades, leaves, true);
    if (stays.IsContains(time)) return 1;
    if (comes.IsContains(time)) return comes.InverseLerp(time);
    return goes.IsContains(time) ? 1 - goes.InverseLerp(time) : 0;
  }
};
