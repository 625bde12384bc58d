// Where the banner stands during play. The ad rules may hang it on a part of the HUD; their percents are then partly
// of that part. All is in pixels, and offsets count from the edges of the screen that the pivot names.
#pragma once

#include <optional>

#include "engine/Maths.h"
#include "services/ads/AdConfig.h"

// The parts of the HUD that a banner can hang on.
struct HudMeasures {
  Vector2 screen{0};
  float topMargin = 0;  // above the top buttons and the position panel
  float menuButtonHeight = 0, positionInfoHeight = 0;
  Rectangle hotbar;
  std::optional<float> besideControls;  // in a room without a hot bar: where the left hand's controls end
  float statsDepth = 0;                 // from the top of the screen to that of the lowest bar
  float statsIconHeight = 0;
};

struct BannerPlace {
  AdPivot pivot = AdPivot::TopCentered;
  Vector2 offset{0};

  // An ArgumentOutOfRangeError for a parent that is none of the enumeration.
  static BannerPlace Find(const Location& location, Parent parent, const HudMeasures& hud);
};
