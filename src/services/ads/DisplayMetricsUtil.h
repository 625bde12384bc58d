// Between the screen's pixels and density-independent units, in which ads are measured: one of those is a pixel at 160
// dots per inch.
#pragma once

#include "engine/Maths.h"

namespace DisplayMetricsUtil {

inline constexpr float DefaultDPI = 160;  // also for a screen that does not tell its own

float GetScale();  // pixels for each unit

int DpToPixel(float dp);  // to the nearest
Vector2 DpToPixel(Vector2 dp);
int PixelToDp(float px);  // half a unit less, cut off

// For banners: by the scale at which ad networks draw them, which is not quite the screen's.
int DpToPixelRound(int dp);

}  // namespace DisplayMetricsUtil
