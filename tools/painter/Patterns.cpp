// What covers whole surfaces: grass, stones, bricks, grain. On a whole block every pattern joins with itself.

#include <algorithm>
#include <cmath>
#include <map>

#include "Brush.h"

namespace {

// Soft hills of about -1 to 1, `size` texels wide, that join at the edges: waves that fit the canvas a whole number of
// times.
class Noise {
 public:
  Noise(const Canvas& canvas, Random& random, Range size) {
    const int across = std::max(1L, std::lround(canvas.Width() / size.low / 2));
    const int down = std::max(1L, std::lround(canvas.Height() / size.high / 2));
    while (_waves.size() < 9) {
      const int x = random.Whole(2 * across + 1) - across, y = random.Whole(2 * down + 1) - down;
      const float pace = std::hypot(x / static_cast<float>(across), y / static_cast<float>(down));
      if (pace < 0.5f || pace > 1.45f) continue;
      _waves.push_back({x * kTurn / canvas.Width(), y * kTurn / canvas.Height(), random.Below(kTurn)});
    }
  }

  float At(float x, float y) const {
    float height = 0;
    for (const Wave& wave : _waves) height += std::sin(x * wave.x + y * wave.y + wave.start);
    return height * 0.3f;
  }

 private:
  static constexpr float kTurn = 2 * 3.14159265f;
  struct Wave {
    float x, y, start;
  };
  std::vector<Wave> _waves;
};

struct Point {
  float x, y;
};

// The way from a to b over the nearest edge.
float Across(float from, float to, int size) {
  const float way = to - from;
  return way - size * std::round(way / size);
}

// Points that keep away from each other, so that nothing clusters and nothing looks like a grid.
std::vector<Point> SpreadPoints(const Canvas& canvas, Random& random, int count, float flat = 1) {
  std::vector<Point> points;
  while (static_cast<int>(points.size()) < count) {
    Point best{};
    float bestDistance = -1;
    for (int attempt = 0; attempt < 24; attempt++) {
      const Point candidate{random.Below(canvas.Width()), random.Below(canvas.Height())};
      float distance = 1e9f;
      for (const Point& point : points) {
        distance = std::min(distance, std::hypot(Across(point.x, candidate.x, canvas.Width()),
                                                 Across(point.y, candidate.y, canvas.Height()) * flat));
      }
      if (distance > bestDistance) {
        best = candidate;
        bestDistance = distance;
      }
    }
    points.push_back(best);
  }
  return points;
}

// Which stone, brick or board each texel belongs to.
constexpr int kJoint = -1;
struct Pieces {
  explicit Pieces(const Canvas& canvas) : width(canvas.Width()), height(canvas.Height()), of(width * height) {}
  int& At(int x, int y) { return of[(y + height) % height * width + (x + width) % width]; }
  int width, height;
  std::vector<int> of;
};

// A tone for each piece, lighter where its neighbours are darker: then no part of a tile stands out in a wall of it.
std::map<int, int> MixTones(Pieces& pieces, Random& random, float vary) {
  std::map<int, std::map<int, int>> borders;
  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      for (const int reach : {1, 3}) {  // across joints too
        for (const int other : {pieces.At(x + reach, y), pieces.At(x, y + reach)}) {
          if (other == pieces.At(x, y)) continue;
          borders[pieces.At(x, y)][other]++;
          borders[other][pieces.At(x, y)]++;
        }
      }
    }
  }
  std::map<int, int> tones;
  for (int piece : pieces.of) {
    if (tones.count(piece)) continue;
    int around = 0;
    for (const auto& [other, length] : borders[piece])
      if (tones.count(other)) around += tones[other] * length;
    const float tone = random.Between(-vary, vary);
    tones[piece] = std::lround(around > 0 ? -std::abs(tone) : around < 0 ? std::abs(tone) : tone);
  }
  return tones;
}

// Paints pieces with light from the upper left: each has a tone of its own within `vary`, its upper left edge is
// `light` tones lighter and its lower right edge `dark` tones darker; bevel=2 widens both. With also=red,blue some
// pieces take these inks.
void Lay(Brush& brush, Pieces& pieces) {
  const Ink ink = brush.MainInk();
  const Ink joint = brush.InkOption("joint", {ink.ramp, ink.tone - 2});
  const float vary = brush.Option("vary", 0);
  const int light = brush.Option("light", 1), dark = brush.Option("dark", 1), bevel = brush.Option("bevel", 1);
  const std::vector<Ink> others = brush.InkList("also");
  const std::map<int, int> tones = MixTones(pieces, brush.random, vary);
  std::map<int, Ink> inks;
  for (const auto& [piece, tone] : tones) {
    const size_t choice = brush.random.Whole(static_cast<int>(others.size()) + 1);
    inks[piece] = choice == 0 ? ink : others[choice - 1];
    inks[piece].tone += tone;
  }

  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      const int piece = pieces.At(x, y);
      if (piece == kJoint) {
        brush.canvas.Paint(x, y, joint);
        continue;
      }
      Ink texel = inks[piece];
      bool isLit = false, isDark = false;
      for (int i = 1; i <= bevel; i++) {
        isLit |= pieces.At(x - i, y) != piece || pieces.At(x, y - i) != piece;
        isDark |= pieces.At(x + i, y) != piece || pieces.At(x, y + i) != piece;
      }
      if (isLit && !isDark) texel.tone += light;
      if (isDark && !isLit) texel.tone -= dark;
      brush.canvas.Paint(x, y, texel);
    }
  }
}

void Fill(Brush& brush) {
  for (int y = 0; y < brush.canvas.Height(); y++)
    for (int x = 0; x < brush.canvas.Width(); x++) brush.canvas.Paint(x, y, brush.MainInk());
}

// drift 1 size=10: large patches, up to so many tones lighter or darker.
void Drift(Brush& brush) {
  const float amount = brush.Number(0);
  const Noise noise(brush.canvas, brush.random, brush.Option("size", Range{8, 8}));
  for (int y = 0; y < brush.canvas.Height(); y++)
    for (int x = 0; x < brush.canvas.Width(); x++)
      brush.canvas.Paint(x, y, {nullptr, static_cast<int>(std::lround(noise.At(x, y) * amount * 1.4f))});
}

// stones stone count=12 gap=1: irregular pieces; flat=2 makes them twice as wide as high, rough=1 frays their edges.
void Stones(Brush& brush) {
  Canvas& canvas = brush.canvas;
  const float flat = brush.Option("flat", 1), gap = brush.Option("gap", 0), rough = brush.Option("rough", 0);
  const std::vector<Point> centres = SpreadPoints(canvas, brush.random, brush.Option("count", 12), flat);
  const Noise sideways(canvas, brush.random, {4, 4}), upwards(canvas, brush.random, {4, 4});
  Pieces pieces(canvas);
  for (int y = 0; y < canvas.Height(); y++) {
    for (int x = 0; x < canvas.Width(); x++) {
      const float px = x + sideways.At(x, y) * rough, py = y + upwards.At(x, y) * rough;
      float nearest = 1e9f, second = 1e9f;
      for (size_t i = 0; i < centres.size(); i++) {
        const float distance =
            std::hypot(Across(centres[i].x, px, canvas.Width()), Across(centres[i].y, py, canvas.Height()) * flat);
        if (distance < nearest) {
          second = nearest;
          nearest = distance;
          pieces.At(x, y) = static_cast<int>(i);
        } else if (distance < second) {
          second = distance;
        }
      }
      if (second - nearest < gap) pieces.At(x, y) = kJoint;
    }
  }
  Lay(brush, pieces);
}

// bricks brick size=16x8 shift=8 gap=1: rows of pieces, each row moved by `shift`. Boards are long bricks.
void Bricks(Brush& brush) {
  const Range size = brush.Option("size", Range{16, 8});
  const int width = size.low, height = size.high, gap = brush.Option("gap", 1);
  const int shift = brush.Option("shift", width / 2);
  const bool isEndless = width == brush.canvas.Width() && shift == 0;
  Pieces pieces(brush.canvas);
  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      const int row = y / height;
      const int along = (x + row * shift) % pieces.width;
      const bool isJoint = y % height >= height - gap || (!isEndless && along % width >= width - gap);
      pieces.At(x, y) = isJoint ? kJoint : row * 64 + along / width;
    }
  }
  Lay(brush, pieces);
}

// hexes steel size=16x16: honeycomb cells; the width must fit the tile, and twice 3/4 of the height.
void Hexes(Brush& brush) {
  const Range size = brush.Option("size", Range{16, 16});
  const float gap = brush.Option("gap", 1), width = size.low, rise = size.high;
  Pieces pieces(brush.canvas);
  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      float nearest = 1e9f, second = 1e9f;
      for (int row = -1; row <= pieces.height / rise + 1; row++) {
        for (int column = -1; column <= pieces.width / width + 1; column++) {
          const float dx = x + 0.5f - (column + (row & 1) * 0.5f) * width,
                      dy = (y + 0.5f - row * rise) * width / rise * 0.87f;
          const float distance = std::hypot(dx, dy);
          if (distance < nearest) {
            second = nearest;
            nearest = distance;
            const int columns = std::lround(pieces.width / width), rows = std::lround(pieces.height / rise);
            pieces.At(x, y) = (row + rows) % rows * 64 + (column + columns) % columns;
          } else if (distance < second) {
            second = distance;
          }
        }
      }
      if (second - nearest < gap) pieces.At(x, y) = kJoint;
    }
  }
  Lay(brush, pieces);
}

// weave oak size=16x4: boards laid in a zigzag; the length must be a multiple of the width.
void Weave(Brush& brush) {
  const Range size = brush.Option("size", Range{16, 8});
  const int length = size.low, width = size.high, gap = brush.Option("gap", 1);
  const int period = 2 * length;
  Pieces pieces(brush.canvas);
  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      // Along each diagonal step one board lies and one stands.
      const int step = y / width;
      const int along = ((x - step * width) % period + period) % period;
      const bool isLying = along < length;
      const int column = ((x - length) / width % (period / width) + period / width) % (period / width);
      const int up = ((y - (column * width)) % period + period) % period;
      const bool isJoint = isLying ? y % width >= width - gap || along >= length - gap
                                   : x % width >= width - gap || up % length >= length - gap;
      pieces.At(x, y) = isJoint   ? kJoint
                        : isLying ? step * 64 + (x - along + 2 * period) / period
                                  : 4096 + x / width * 64 + up / length;
    }
  }
  Lay(brush, pieces);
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
      brush.canvas.Paint(x, y, {nullptr, static_cast<int>(std::lround(wave * tones))});
    }
  }
}

void PaintStamp(Brush& brush, const Stamp& stamp, int left, int top, Ink ink) {
  for (size_t y = 0; y < stamp.size(); y++) {
    for (size_t x = 0; x < stamp[y].size(); x++) {
      const char texel = stamp[y][x];
      if (texel == '.') continue;
      const int tone = texel >= 'a' ? 'a' - 1 - texel : texel - '0';
      brush.canvas.Paint(left + static_cast<int>(x), top + static_cast<int>(y), {ink.ramp, ink.tone + tone, ink.alpha});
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
  const size_t smallest = brush.Number(0, 3);
  Pieces seen(canvas);
  const auto isSame = [](const Ink& a, const Ink& b) { return a.ramp == b.ramp && a.tone == b.tone; };
  for (int y = 0; y < canvas.Height(); y++) {
    for (int x = 0; x < canvas.Width(); x++) {
      if (seen.At(x, y)) continue;
      const Ink spotInk = *canvas.At(x, y);
      std::vector<std::pair<int, int>> spot{{x, y}};
      std::vector<Ink> around;
      seen.At(x, y) = 1;
      for (size_t i = 0; i < spot.size(); i++) {
        for (const auto& [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
          const auto [nx, ny] = std::pair{spot[i].first + dx, spot[i].second + dy};
          const Ink* neighbour = canvas.At(nx, ny);
          if (!neighbour) continue;
          if (!isSame(*neighbour, spotInk)) {
            if (neighbour->ramp) around.push_back(*neighbour);
          } else if (!seen.At(nx, ny)) {
            seen.At(nx, ny) = 1;
            spot.emplace_back(nx, ny);
          }
        }
      }
      if (spot.size() >= smallest || around.empty() || !spotInk.ramp) continue;
      const auto votes = [&](const Ink& ink) {
        return std::count_if(around.begin(), around.end(), [&](const Ink& other) { return isSame(ink, other); });
      };
      const Ink winner =
          *std::max_element(around.begin(), around.end(), [&](auto& a, auto& b) { return votes(a) < votes(b); });
      for (const auto& [sx, sy] : spot) *canvas.At(sx, sy) = winner;
    }
  }
}

}  // namespace

const std::vector<NamedVerb> patternVerbs = {
    {"fill", Fill},       {"drift", Drift},     {"stones", Stones}, {"bricks", Bricks}, {"hexes", Hexes},
    {"weave", Weave},     {"patches", Patches}, {"veins", Veins},   {"bands", Bands},   {"blades", Blades},
    {"strokes", Strokes}, {"scatter", Scatter}, {"repeat", Repeat}, {"fringe", Fringe}, {"tidy", Tidy},
};
