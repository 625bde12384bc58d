// Single things at fixed places. Every shape can be flat, "raised" or "sunk" (with edges of light and shadow), or
// "round" like a ball or a stick. Light comes from the upper left. "rimmed" sets it off by a dark line from what lies
// below it. "mirrored" paints it a second time, as far from the right edge of the frame as it is from the left.

#include <algorithm>
#include <cmath>

#include "Brush.h"

namespace {

// The texels of a shape within its frame.
class Mask {
 public:
  // `contains` is asked for the middle of each texel.
  template <typename Contains>
  Mask(const Canvas& canvas, Contains contains) : _width(canvas.Width()), _height(canvas.Height()) {
    for (int y = 0; y < _height; y++)
      for (int x = 0; x < _width; x++) _texels.push_back(contains(x + 0.5f, y + 0.5f));
  }

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool Has(int x, int y) const {
    return x >= 0 && y >= 0 && x < _width && y < _height && _texels[size_t(y) * _width + x];
  }

  Mask Mirrored() const {
    Mask both = *this;
    for (int y = 0; y < _height; y++)
      for (int x = 0; x < _width; x++) both._texels[size_t(y) * _width + x] |= Has(_width - 1 - x, y);
    return both;
  }

  // How far the nearest place outside lies, at most `limit`.
  float Depth(int x, int y, int limit) const {
    float nearest = Has(x, y) ? limit : 0;
    for (int dy = -limit; dy <= limit; dy++)
      for (int dx = -limit; dx <= limit; dx++)
        if (!Has(x + dx, y + dy)) nearest = std::min(nearest, std::hypot(1.0f * dx, 1.0f * dy) - 0.5f);
    return nearest;
  }

 private:
  int _width, _height;
  std::vector<uint8_t> _texels;
};

// The tone of a ball or stick: its surface rises over `radius` texels from the edge.
int RoundTone(const Mask& mask, int x, int y, int radius) {
  const auto height = [&](int px, int py) {
    const float fromTop = std::max(0.0f, 1 - mask.Depth(px, py, radius) / radius);
    return std::sqrt(1 - fromTop * fromTop) * radius;
  };
  const float slopeX = (height(x + 1, y) - height(x - 1, y)) / 2, slopeY = (height(x, y + 1) - height(x, y - 1)) / 2;
  const float towardsLight =
      (0.45f * slopeX + 0.55f * slopeY + 0.7f) / std::sqrt(slopeX * slopeX + slopeY * slopeY + 1);
  return std::clamp(int(std::lround((towardsLight - 0.62f) * 4.5f)), -2, 2);
}

void PaintRim(Brush& brush, const Mask& mask, Ink ink) {
  for (int y = 0; y < mask.Height(); y++) {
    for (int x = 0; x < mask.Width(); x++) {
      const bool isBeside = mask.Has(x - 1, y) || mask.Has(x + 1, y) || mask.Has(x, y - 1) || mask.Has(x, y + 1);
      if (isBeside && !mask.Has(x, y) && brush.canvas.At(x, y)->ramp) brush.canvas.Paint(x, y, ink);
    }
  }
}

void PaintMask(Brush& brush, const Mask& shape) {
  const Mask mask = brush.Says("mirrored") ? shape.Mirrored() : shape;
  const Ink ink = brush.MainInk();
  if (brush.Says("rimmed")) PaintRim(brush, mask, {ink.ramp, ink.tone - 4});
  const bool isRound = brush.Says("round"), isRaised = brush.Says("raised"), isSunk = brush.Says("sunk");
  const int radius = brush.Option("radius", 4);
  for (int y = 0; y < mask.Height(); y++) {
    for (int x = 0; x < mask.Width(); x++) {
      if (!mask.Has(x, y)) continue;
      Ink texel = ink;
      if (isRound) texel.tone += RoundTone(mask, x, y, radius);
      if (isRaised || isSunk) {
        const bool isUpperLeft = !mask.Has(x - 1, y) || !mask.Has(x, y - 1);
        const bool isLowerRight = !mask.Has(x + 1, y) || !mask.Has(x, y + 1);
        if (isUpperLeft != isLowerRight) texel.tone += isUpperLeft == isRaised ? 1 : -1;
      }
      brush.canvas.Paint(x, y, texel);
    }
  }
}

// rect 4 4 8 6 wood: left, top, width, height; corner=3 rounds its corners.
void Rect(Brush& b) {
  const float halfWidth = b.Number(2) / 2, halfHeight = b.Number(3) / 2, corner = b.Option("corner", 0);
  const float middleX = b.Number(0) + halfWidth, middleY = b.Number(1) + halfHeight;
  PaintMask(b, Mask(b.canvas, [=](float x, float y) {
              const float beyondX = std::abs(x - middleX) - halfWidth + corner;
              const float beyondY = std::abs(y - middleY) - halfHeight + corner;
              if (beyondX <= 0 || beyondY <= 0) return std::max(beyondX, beyondY) <= corner;
              return std::hypot(beyondX, beyondY) <= corner;
            }));
}

// oval 16 16 8 6 red: middle, radius across and down.
void Oval(Brush& b) {
  const float x0 = b.Number(0), y0 = b.Number(1), rx = b.Number(2), ry = b.Number(3, rx);
  PaintMask(b, Mask(b.canvas, [=](float x, float y) { return std::hypot((x - x0) / rx, (y - y0) / ry) <= 1; }));
}

struct LinePlace {
  float along, distance;  // 0 at the beginning to 1 at the end; how far beside it
};

LinePlace DistanceToLine(float x, float y, const float* ends) {
  const float dx = ends[2] - ends[0], dy = ends[3] - ends[1];
  const float length = std::max(dx * dx + dy * dy, 0.01f);
  const float along = std::clamp(((x - ends[0]) * dx + (y - ends[1]) * dy) / length, 0.0f, 1.0f);
  return {along, std::hypot(x - ends[0] - dx * along, y - ends[1] - dy * along)};
}

// line 6 26 20 12 3 1 wood: from, to, width there and, if it tapers, at its end.
void LineShape(Brush& b) {
  b.Number(3);
  const float width = b.Number(4, 1), endWidth = b.Number(5, width);
  PaintMask(b, Mask(b.canvas, [&](float x, float y) {
              const LinePlace place = DistanceToLine(x, y, b.step.numbers.data());
              return place.distance <= std::lerp(width, endWidth, place.along) / 2;
            }));
}

// path 4 4 12 4 8 10 stone-3 width=2: a line from point to point; width=4..1 tapers it.
void Path(Brush& b) {
  const std::vector<float>& at = b.step.numbers;
  const Range width = b.Option("width", Range{1, 1});
  if (at.size() < 4 || at.size() % 2) throw b.Error("a path has at least two points");
  const size_t parts = at.size() / 2 - 1;
  PaintMask(b, Mask(b.canvas, [&](float x, float y) {
              for (size_t i = 0; i < parts; i++) {
                const LinePlace place = DistanceToLine(x, y, &at[2 * i]);
                if (place.distance <= std::lerp(width.low, width.high, (i + place.along) / parts) / 2) return true;
              }
              return false;
            }));
}

// poly 4 4 12 4 8 10 gold: corner after corner.
void Poly(Brush& b) {
  const std::vector<float>& at = b.step.numbers;
  if (at.size() < 6 || at.size() % 2) throw b.Error("a polygon has at least three corners");
  PaintMask(b, Mask(b.canvas, [&](float x, float y) {
              bool isInside = false;
              for (size_t i = 0, last = at.size() - 2; i < at.size(); last = i, i += 2) {
                const bool crosses = (at[i + 1] > y) != (at[last + 1] > y);
                if (crosses && x < at[i] + (y - at[i + 1]) / (at[last + 1] - at[i + 1]) * (at[last] - at[i]))
                  isInside = !isInside;
              }
              return isInside;
            }));
}

// draw 4 4 w=wood g=gold+1: the lines below, each letter an ink.
void Draw(Brush& b) {
  for (size_t row = 0; row < b.step.drawing.size(); row++) {
    for (size_t column = 0; column < b.step.drawing[row].size(); column++) {
      const char letter = b.step.drawing[row][column];
      if (letter == '.' || letter == ' ') continue;
      if (!b.step.options.count(std::string(1, letter))) throw b.Error(std::string("no colour for ") + letter);
      const int x = b.Number(0, 0) + column, y = b.Number(1, 0) + row;
      const Ink ink = b.InkOption(std::string(1, letter), {});
      b.canvas.Paint(x, y, ink);
      if (b.Says("mirrored")) b.canvas.Paint(b.canvas.Width() - 1 - x, y, ink);
    }
  }
}

// dye gold: what is there takes another colour and keeps its light and shadow.
void Dye(Brush& b) {
  const Ink ink = b.MainInk();
  for (int y = 0; y < b.canvas.Height(); y++) {
    for (int x = 0; x < b.canvas.Width(); x++) {
      Ink& texel = *b.canvas.At(x, y);
      if (texel.ramp) texel = {ink.ramp, texel.tone + ink.tone, texel.alpha};
    }
  }
}

// outline: a dark line around everything, each part in its own colour. `outline 1` makes it one tone lighter.
void Outline(Brush& b) {
  const int lighter = b.Number(0, 0);
  Canvas before = b.canvas;
  for (int y = 0; y < before.Height(); y++) {
    for (int x = 0; x < before.Width(); x++) {
      if (before.At(x, y)->ramp) continue;
      for (const auto& [dx, dy] : {std::pair{0, 1}, {1, 0}, {-1, 0}, {0, -1}}) {
        const bool isOnCanvas = x + dx >= 0 && y + dy >= 0 && x + dx < before.Width() && y + dy < before.Height();
        const Ink* neighbour = isOnCanvas ? before.At(x + dx, y + dy) : nullptr;
        if (neighbour && neighbour->ramp)
          b.canvas.Paint(x, y, {neighbour->ramp, neighbour->ramp->DarkTone() + lighter});
      }
    }
  }
}

// frame 8 8 16 16, or the name of a frame: what follows is measured from there and cut at its edges. `frame` alone ends
// it; after several names, what follows is painted in each.
void Frame(Brush& b) {
  b.canvas.WholeFrame();
  if (b.step.numbers.empty() && b.step.words.empty()) return;
  const std::vector<float>& at = b.step.words.empty() ? b.step.numbers : b.NamedFrame(b.step.words[0]);
  if (at.size() != 4) throw b.Error("a frame has a corner, a width and a height");
  b.canvas.Frame(at[0], at[1], at[2], at[3]);
}

}  // namespace

const std::vector<NamedVerb> shapeVerbs = {
    {"rect", Rect}, {"oval", Oval}, {"line", LineShape},  {"path", Path},   {"poly", Poly},
    {"draw", Draw}, {"dye", Dye},   {"outline", Outline}, {"frame", Frame},
};
