// What covers or grows on surfaces. On a whole block every pattern joins with itself.

#include <algorithm>
#include <cmath>

#include "Brush.h"
#include "Spread.h"

namespace {

void Fill(Brush& brush) {
  for (int y = 0; y < brush.canvas.Height(); y++)
    for (int x = 0; x < brush.canvas.Width(); x++) brush.canvas.Paint(x, y, brush.MainInk());
}

// patches moss cover=0.3 size=8: spots with a lit upper left and a dark lower right edge.
void Patches(Brush& brush) {
  const Ink ink = brush.MainInk();
  const Noise large(brush.canvas, brush.random, brush.Option("size", Range{8, 8}));
  const Noise small(brush.canvas, brush.random, {4, 4});
  const float limit = 1 - 2 * brush.Option("cover", 0.3f);
  const int light = brush.Option("light", 1), dark = brush.Option("dark", 1);
  const auto isIn = [&](int x, int y) { return large.At(x, y) * 1.3f + small.At(x, y) * 0.4f > limit; };
  for (int y = 0; y < brush.canvas.Height(); y++) {
    for (int x = 0; x < brush.canvas.Width(); x++) {
      if (!isIn(x, y)) continue;
      const bool isLit = !isIn(x - 1, y) || !isIn(x, y - 1), isDark = !isIn(x + 1, y) || !isIn(x, y + 1);
      brush.canvas.Paint(
          x, y, {ink.ramp, ink.tone + (isLit && !isDark ? light : 0) - (isDark && !isLit ? dark : 0), ink.alpha});
    }
  }
}

// veins marble-2 size=16 width=0.1: thin winding lines.
void Veins(Brush& brush) {
  const Noise large(brush.canvas, brush.random, brush.Option("size", Range{16, 16}));
  const Noise small(brush.canvas, brush.random, {5, 5});
  const float width = brush.Option("width", 0.1f);
  for (int y = 0; y < brush.canvas.Height(); y++)
    for (int x = 0; x < brush.canvas.Width(); x++)
      if (std::abs(large.At(x, y) + small.At(x, y) * 0.25f) < width) brush.canvas.Paint(x, y, brush.MainInk());
}

// bands 2 size=16 count=4: rings of light and shade around soft hills, as in polished stone.
void Bands(Brush& brush) {
  const int tones = brush.Number(0);
  const float count = brush.Option("count", 4);
  const Noise hills(brush.canvas, brush.random, brush.Option("size", Range{16, 16}));
  for (int y = 0; y < brush.canvas.Height(); y++) {
    for (int x = 0; x < brush.canvas.Width(); x++) {
      const float wave = std::sin(hills.At(x, y) * count * 3.14159265f);
      brush.canvas.Paint(x, y, {nullptr, int(std::lround(wave * tones))});
    }
  }
}

void PaintStamp(Brush& brush, const Stamp& stamp, int left, int top, Ink ink) {
  for (size_t y = 0; y < stamp.size(); y++) {
    for (size_t x = 0; x < stamp[y].size(); x++) {
      const char texel = stamp[y][x];
      if (texel == '.') continue;
      const int tone = texel >= 'a' ? 'a' - 1 - texel : texel - '0';
      brush.canvas.Paint(left + int(x), top + int(y), {ink.ramp, ink.tone + tone, ink.alpha});
    }
  }
}

// blades leaf count=8 height=8..14 bend=3: grass that grows from the lower edge, tips lit; with a stamp after the
// ink, each bears one.
void Blades(Brush& brush) {
  const Ink ink = brush.MainInk();
  const int count = brush.Option("count", 8), thick = brush.Option("width", 2);
  const Range height = brush.Option("height", Range{8, 14});
  const float bend = brush.Option("bend", 2), spread = brush.Option("spread", brush.canvas.Width());
  const int floor = brush.canvas.Height();
  for (int i = 0; i < count; i++) {
    // Every other one first, so that neighbours overlap both ways.
    const float place =
        (i < (count + 1) / 2 ? 2 * i : 2 * (i - (count + 1) / 2) + 1) + brush.random.Between(0.2f, 0.8f);
    const float root = (brush.canvas.Width() - spread) / 2 + place / count * spread;
    const float tall = brush.random.Between(height.low, height.high), lean = brush.random.Between(-bend, bend);
    const int own = brush.random.Whole(3) - 1;
    for (int up = 0; up < tall; up++) {
      const float part = up / tall;
      const int x = std::lround(root + lean * part * part - thick / 2.0f);
      const int tone = ink.tone + own + (part > 0.66f ? 1 : part < 0.33f ? -1 : 0);
      for (int side = 0; side < (part > 0.75f ? 1 : thick); side++) {
        if (x + side < 0 || x + side >= brush.canvas.Width()) continue;
        brush.canvas.Paint(x + side, floor - 1 - up, {ink.ramp, tone - side, ink.alpha});
      }
    }
    if (brush.step.words.size() > 1) {
      const Stamp& tip = brush.Stamps(1).front();
      PaintStamp(brush, tip, std::lround(root + lean - tip[0].size() / 2.0f), floor - std::lround(tall), ink);
    }
  }
}

// strokes shade-1 count=20 length=4..9 width=1 angle=90: lines in one direction; 0 runs right, 90 down.
void Strokes(Brush& brush) {
  const Ink ink = brush.MainInk();
  const Range length = brush.Option("length", Range{4, 8}), angle = brush.Option("angle", Range{0, 0});
  const int width = brush.Option("width", 1);
  for (const Point& start : SpreadPoints(brush.canvas, brush.random, brush.Option("count", 12))) {
    const float turn = brush.random.Between(angle.low, angle.high) * 3.14159265f / 180;
    const float dx = std::cos(turn), dy = std::sin(turn);
    const int steps = std::lround(brush.random.Between(length.low, length.high));
    for (int i = 0; i < steps; i++) {
      for (int side = 0; side < width; side++) {
        const bool isSteep = std::abs(dy) > std::abs(dx);
        brush.canvas.Paint(std::lround(start.x + dx * i) + (isSteep ? side : 0),
                           std::lround(start.y + dy * i) + (isSteep ? 0 : side), ink);
      }
    }
  }
}

// scatter leaf tuft count=20: small drawings spread evenly, the lower ones over the upper ones.
void Scatter(Brush& brush) {
  const Ink ink = brush.MainInk();
  const std::vector<Stamp>& stamps = brush.Stamps(1);
  const int vary = brush.Option("vary", 0);
  std::vector<Point> points = SpreadPoints(brush.canvas, brush.random, brush.Option("count", 12));
  std::stable_sort(points.begin(), points.end(), [](Point a, Point b) { return a.y < b.y; });
  size_t next = 0;
  for (const Point& point : points) {
    Ink varied = ink;
    if (vary) varied.tone += brush.random.Whole(2 * vary + 1) - vary;
    PaintStamp(brush, stamps[next++ % stamps.size()], point.x, point.y, varied);
  }
}

// repeat gold star step=16x8 shift=8: the same small drawing again and again, each row moved by `shift`; numbers move
// the first one.
void Repeat(Brush& brush) {
  const Range step = brush.Option("step", Range{8, 8});
  const int width = step.low, height = step.high, shift = brush.Option("shift", 0);
  const Stamp& stamp = brush.Stamps(1).front();
  const int left = brush.Number(0, 0), top = brush.Number(1, 0);
  for (int row = 0; row * height < brush.canvas.Height(); row++)
    for (int x = 0; x < brush.canvas.Width(); x += width)
      PaintStamp(brush, stamp, left + x + row * shift % width, top + row * height, brush.MainInk());
}

// fringe grass depth=4..9: hangs down from the upper edge and throws a shadow.
void Fringe(Brush& brush) {
  const Ink ink = brush.MainInk();
  const Range depth = brush.Option("depth", Range{4, 8});
  const Noise noise(brush.canvas, brush.random, {brush.Option("size", 5), 32});
  for (int x = 0; x < brush.canvas.Width(); x++) {
    const int end = std::lround(std::lerp(depth.low, depth.high, noise.At(x, 0) * 0.5f + 0.5f));
    for (int y = 0; y < end; y++) brush.canvas.Paint(x, y, ink);
    brush.canvas.Paint(x, end - 1, {nullptr, -1});
    brush.canvas.Paint(x, end, {nullptr, -2});
  }
}

// tidy 3: no spot of fewer texels remains; each takes the colour around it.
void Tidy(Brush& brush) {
  Canvas& canvas = brush.canvas;
  const int width = canvas.Width(), height = canvas.Height();
  const size_t smallest = brush.Number(0, 3);
  const auto isSame = [](const Ink& a, const Ink& b) { return a.ramp == b.ramp && a.tone == b.tone; };
  std::vector<bool> seen(width * height);
  for (int start = 0; start < width * height; start++) {
    const Ink ink = *canvas.At(start % width, start / width);
    if (seen[start] || !ink.ramp) continue;
    std::vector<int> spot{start};
    std::vector<Ink> around;
    seen[start] = true;
    for (size_t i = 0; i < spot.size(); i++) {
      for (const auto& [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
        const int x = (spot[i] % width + dx + width) % width, y = (spot[i] / width + dy + height) % height;
        const Ink& neighbour = *canvas.At(x, y);
        if (!isSame(neighbour, ink)) {
          if (neighbour.ramp) around.push_back(neighbour);
        } else if (!seen[y * width + x]) {
          seen[y * width + x] = true;
          spot.push_back(y * width + x);
        }
      }
    }
    if (spot.size() >= smallest || around.empty()) continue;
    const auto votes = [&](const Ink& candidate) {
      return std::count_if(around.begin(), around.end(), [&](const Ink& other) { return isSame(candidate, other); });
    };
    const Ink winner =
        *std::max_element(around.begin(), around.end(), [&](auto& a, auto& b) { return votes(a) < votes(b); });
    for (int texel : spot) *canvas.At(texel % width, texel / width) = winner;
  }
}

}  // namespace

const std::vector<NamedVerb> patternVerbs = {
    {"fill", Fill},       {"patches", Patches}, {"veins", Veins},   {"bands", Bands},   {"blades", Blades},
    {"strokes", Strokes}, {"scatter", Scatter}, {"repeat", Repeat}, {"fringe", Fringe}, {"tidy", Tidy},
};
