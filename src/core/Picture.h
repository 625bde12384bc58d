// Pixels, and what the export of skins does with them. Row 0 is at the bottom.
#pragma once

#include <span>
#include <vector>

#include "engine/Maths.h"

struct Picture {
  int width = 0, height = 0;
  std::vector<Color> pixels;  // row by row
};

// The nearest pixels of the source.
Picture ResizeTexture(const Picture& source, float scale);

// What happens to a part of a picture when it gets a new layout. Corners belong to it, and y counts from the top.
struct TextureArea {
  Vector2 StartPoint{0}, EndPoint{0};
  Vector2 Shift{0};       // where its pixels go
  bool IsClear = false;   // they go nowhere
  bool IsCopy = false;    // they stay as well
  bool IsMirror = false;  // left and right change places
};

// A picture of another size with the source at its top, each area moved as it says. The target has at least as many
// pixels as the source; where two pixels meet, the first one stays.
Picture ReplaceTexture(const Picture& source, int newWidth, int newHeight, std::span<const TextureArea> moveItems);
