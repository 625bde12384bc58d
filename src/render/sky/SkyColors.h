// How the sky colours the world at a time of day.
#pragma once

#include "core/TimeDate.h"
#include "engine/Maths.h"

struct SkyColors {
  Color horizon, overhead;
  Color glow;   // round the sun; its alpha is the strength
  Color light;  // what it makes of white things
  Color clouds;

  static SkyColors At(TimeDate time);
};
