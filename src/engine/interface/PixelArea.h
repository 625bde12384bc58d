// A part of the screen in pixels, counted from the lower left corner.
#pragma once

#include <algorithm>

#include "engine/Maths.h"

struct PixelArea {
  float left = 0, bottom = 0, right = 0, top = 0;

  bool operator==(const PixelArea&) const = default;
  bool IsEmpty() const { return right <= left || top <= bottom; }
  bool Has(Vector2 pixel) const { return pixel.x >= left && pixel.x < right && pixel.y >= bottom && pixel.y < top; }
  PixelArea Common(const PixelArea& other) const {
    return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
            std::min(top, other.top)};
  }
};

// The pixels around a rectangle that stands somewhere in the interface.
PixelArea PixelsAround(const Rectangle& area, const Matrix4& place);
