// Surfaces made of pieces: stones, bricks, boards, tiles.

#include <algorithm>
#include <cmath>
#include <map>

#include "Brush.h"
#include "Spread.h"

namespace {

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
    const size_t choice = brush.random.Whole(int(others.size()) + 1);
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

// Gives each texel to the nearest centre.
Pieces Divide(Brush& brush, const std::vector<Point>& centres, float flat, float gap) {
  const Canvas& canvas = brush.canvas;
  const float rough = brush.Option("rough", 0);
  const Noise sideways(canvas, brush.random, {4, 4}), upwards(canvas, brush.random, {4, 4});
  Pieces pieces(canvas);
  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      const float px = x + sideways.At(x, y) * rough, py = y + upwards.At(x, y) * rough;
      float nearest = 1e9f, second = 1e9f;
      for (size_t i = 0; i < centres.size(); i++) {
        const float distance =
            std::hypot(Across(centres[i].x, px, pieces.width), Across(centres[i].y, py, pieces.height) * flat);
        if (distance < nearest) {
          second = nearest;
          nearest = distance;
          pieces.At(x, y) = int(i);
        } else if (distance < second) {
          second = distance;
        }
      }
      if (second - nearest < gap) pieces.At(x, y) = kJoint;
    }
  }
  return pieces;
}

// stones stone count=12 gap=1: irregular pieces; flat=2 makes them twice as wide as high, rough=1 frays their edges.
void Stones(Brush& brush) {
  const float flat = brush.Option("flat", 1);
  const std::vector<Point> centres = SpreadPoints(brush.canvas, brush.random, brush.Option("count", 12), flat);
  Pieces pieces = Divide(brush, centres, flat, brush.Option("gap", 0));
  Lay(brush, pieces);
}

// hexes steel size=16x16: honeycomb cells; the tile must be so many cells wide and an even number of them high.
void Hexes(Brush& brush) {
  const Range size = brush.Option("size", Range{16, 16});
  std::vector<Point> centres;
  for (int row = 0; row * size.high < brush.canvas.Height(); row++)
    for (int column = 0; column * size.low < brush.canvas.Width(); column++)
      centres.push_back({(column + row % 2 * 0.5f) * size.low - 0.5f, row * size.high - 0.5f});
  Pieces pieces = Divide(brush, centres, 0.87f * size.low / size.high, brush.Option("gap", 1));
  Lay(brush, pieces);
}

// bricks brick size=16x8 shift=8 gap=1: rows of pieces, each row moved by `shift`. Boards are long bricks.
void Bricks(Brush& brush) {
  const Range size = brush.Option("size", Range{16, 8});
  const int width = size.low, height = size.high, gap = brush.Option("gap", 1);
  const int half = width / 2, shift = brush.Option("shift", half);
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

// weave oak size=16x8: boards laid in a zigzag; twice their length must fit the tile.
void Weave(Brush& brush) {
  const Range size = brush.Option("size", Range{16, 8});
  const int width = size.high, parts = size.low / size.high, gap = brush.Option("gap", 1);
  Pieces pieces(brush.canvas);
  for (int y = 0; y < pieces.height; y++) {
    for (int x = 0; x < pieces.width; x++) {
      // In each row of squares, boards that lie take turns with squares of boards that stand.
      const int column = x / width, row = y / width;
      const int turn = (column - row + 64 * parts) % (2 * parts);
      const bool isLying = turn < parts;
      const bool isRightEnd = x % width >= width - gap, isLowerEnd = y % width >= width - gap;
      const bool isJoint =
          isLying ? isLowerEnd || (isRightEnd && turn == parts - 1) : isRightEnd || (isLowerEnd && turn == parts);
      const int across = pieces.width / width, down = pieces.height / width;
      const int firstColumn = (column - turn + across) % across, firstRow = (row - 2 * parts + 1 + turn + down) % down;
      pieces.At(x, y) = isJoint ? kJoint : isLying ? firstColumn * 64 + row : 4096 + column * 64 + firstRow;
    }
  }
  Lay(brush, pieces);
}

}  // namespace

const std::vector<NamedVerb> masonryVerbs = {
    {"stones", Stones}, {"bricks", Bricks}, {"hexes", Hexes}, {"weave", Weave}};
