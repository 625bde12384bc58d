// What the shader adds to the plain colour of the fog at a time of day.
#pragma once

#include "core/TimeDate.h"
#include "engine/Maths.h"

struct SkyColors {
  Color overhead;
  Color glow;   // round the sun; its alpha is the strength
  Color light;  // what it makes of white things

  static SkyColors At(TimeDate time);
};
