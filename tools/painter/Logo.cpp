/*
 * Paints a title picture from two grids of signs, the same at each run because Chance depends on
 * the place alone. PaintLogo builds the front first: stone letters, the glow on them, grass, then
 * the torch. Thicken gives this front depth and an outline, the halo fills what is still clear,
 * and the flame comes last, so it gets neither depth nor outline. Thicken and the halo go by which
 * pixels are clear, so the order matters.
 */
#include "Logo.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace {

// A block is two signs wide and high. The torch stands in the wide gap.
constexpr std::string_view kRows[] = {
    "###### .####. #####. ##...## ##......##      .##### ##..##",  //
    "###### ###### ###### ###..## ##......##      ###### ##..##",  //
    "..##.. ##..## ##..## ###..## ##......##      ##..## ##..##",  //
    "..##.. ##..## ##..## ####.## ##..##..##      ##.... ##.###",  //
    "..##.. ##..## ##..## ####.## ##..##..##      ##.... #####.",  //
    "..##.. ##..## ###### ####### ##..##..##      ##.... ####..",  //
    "..##.. ###### #####. ##.#### ##..##..##      ##.... ####..",  //
    "..##.. ###### ##.##. ##.#### ##..##..##      ##.... #####.",  //
    "..##.. ##..## ##.### ##..### ##..##..##      ##.... ##.###",  //
    "..##.. ##..## ##..## ##..### ##..##..##      ##..## ##..##",  //
    "..##.. ##..## ##..## ##...## ##########      ###### ##..##",  //
    "..##.. ##..## ##..## ##...## .###..###.      .##### ##..##",  //
};
// Each sign is a square of kGrain pixels, 39 x 51 in all; a dot leaves the picture as it is.
constexpr std::string_view kFlame[] = {
    ".......r.....",  //
    "......rr.....",  //
    "......rrr....",  //
    ".....rrrr..r.",  //
    ".....rorr..r.",  //
    "..r.rroorr...",  //
    "..r.rooorr...",  //
    "..rrroooorr..",  //
    ".rrrooyoorrr.",  //
    ".rrooyyyoorr.",  //
    "rrooyyyyyoorr",  //
    "rrooyywyyoorr",  //
    "rooyywwwyyoor",  //
    "rooyywwwyyoor",  //
    "rroyywwwyyorr",  //
    ".rooyywyyoor.",  //
    "..rooyyyoor..",  //
};
constexpr int kWidth = 560, kHeight = 192, kSign = 9, kBlock = 2 * kSign, kGrain = 3;
// The rows end at 58 + 12 * 9 = 166; depth and outline add 16, which still fits into the height of
// 192.
constexpr int kLeft = 16, kTop = 58, kBottom = kTop + int(std::size(kRows)) * kSign;
constexpr int kThickness = 12, kOutline = 4;
// The left edge of column 42 is the middle of the gap, which spans columns 39 to 44.
constexpr int kTorch = kLeft + 42 * kSign, kTorchTop = kTop + 6, kFlameMiddle = kTorchTop - 18;

constexpr Colour kInk{24, 20, 40, 255}, kSide{74, 68, 104, 255}, kGlow{255, 190, 96, 255};
constexpr Colour kStoneLit{238, 236, 232, 255}, kStone{200, 202, 210, 255}, kStoneDark{112, 114, 142, 255};
constexpr Colour kGrassLit{184, 224, 96, 255}, kGrass{122, 186, 66, 255}, kGrassDark{66, 132, 58, 255};
constexpr Colour kWoodLit{214, 160, 98, 255}, kWood{169, 115, 66, 255}, kWoodDark{112, 70, 48, 255};

Colour Mix(Colour a, Colour b, float share) {
  const auto mix = [=](uint8_t from, uint8_t to) {
    return uint8_t(std::lerp(float(from), float(to), std::clamp(share, 0.0f, 1.0f)));
  };
  return {mix(a.red, b.red), mix(a.green, b.green), mix(a.blue, b.blue), mix(a.alpha, b.alpha)};
}

// From 0 to 1, and always the same for a place.
float Chance(int x, int y) {
  // Unsigned numbers wrap on overflow, which the mixing relies on. One byte is kept, so there are
  // 256 values and 1 itself can occur.
  uint32_t bits = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
  bits = (bits ^ (bits >> 13)) * 1274126177u;
  return float((bits ^ (bits >> 16)) & 255) / 255;
}

bool IsStone(int x, int y) {
  // Without the check on the left, x = 15 would fall into column 0 and could count as stone, since
  // division rounds towards zero.
  if (x < kLeft || y < kTop || y >= kBottom) return false;
  const std::string_view row = kRows[(y - kTop) / kSign];
  const auto column = size_t((x - kLeft) / kSign);
  return column < row.size() && row[column] == '#';
}

// The top row has spaces only between letters. From column 9 the last one is at 6, so the letter
// starts at 7; in the first letter none is found, and npos + 1 wraps to 0.
int LeftOfLetter(int x) {
  return kLeft + int(kRows[0].rfind(' ', size_t((x - kLeft) / kSign)) + 1) * kSign;
}

void Fill(Image& image, int left, int top, int width, int height, Colour colour) {
  for (int y = top; y < top + height; y++)
    for (int x = left; x < left + width; x++) image.At(x, y) = colour;
}

template <typename Paint>
void ForEachPixel(Paint paint) {
  for (int y = 0; y < kHeight; y++)
    for (int x = 0; x < kWidth; x++) paint(x, y);
}

Colour StoneAt(int x, int y) {
  const int left = LeftOfLetter(x), across = (x - left) % kBlock, down = (y - kTop) % kBlock;
  // x - across and y - down are the block's corner, so a block has one basic shade throughout.
  Colour stone = Mix(kStone, kStoneLit, 0.55f * Chance(x - across, y - down));
  const float chip = Chance((x - left) / (2 * kGrain) + left, (y - kTop) / kGrain);
  if (chip < 0.12f) stone = Mix(stone, kStoneDark, 0.3f);
  if (chip > 0.92f) stone = Mix(stone, kStoneLit, 0.6f);
  // Light falls from the upper left: two pixels along a joint or an open edge are lit, and the
  // right and lower ones are darkened afterwards, so dark prevails where both meet.
  if (across < 2 || down < 2 || !IsStone(x - 2, y) || !IsStone(x, y - 2)) stone = Mix(stone, kStoneLit, 0.8f);
  if (across >= kBlock - 2 || down >= kBlock - 2 || !IsStone(x + 2, y) || !IsStone(x, y + 2))
    stone = Mix(stone, kStoneDark, 0.7f);
  return Mix(stone, kStoneDark, 0.28f * float(y - kTop) / (kBottom - kTop));
}

// It hangs over the upper edges in clumps, and some of it stands up.
void GrowGrass(Image& image) {
  for (int x = kLeft; x < kWidth - kGrain; x += kGrain) {
    int top = kTop;
    while (top <= kTop + kSign && !IsStone(x, top)) top += kSign;
    if (!IsStone(x, top)) continue;
    const int clump = (x - kLeft) / (2 * kGrain);
    // From 9 to 18 pixels, alike for two neighbouring columns, then cut back until the tip lies on
    // stone.
    int length = kGrain * (3 + int(Chance(clump, 1) * 3.4f));
    while (!IsStone(x, top + length - 1)) length -= kGrain;
    if (IsStone(x, top + length)) Fill(image, x, top + length, kGrain, kGrain, kStoneDark);
    Fill(image, x, top, kGrain, length, kGrass);
    Fill(image, x, top + length - kGrain, kGrain, kGrain, kGrassDark);
    const int blade = Chance(x, 2) > 0.72f ? kGrain * (1 + int(Chance(x, 3) * 1.6f)) : 0;
    Fill(image, x, top - kGrain - blade, kGrain, 2 * kGrain + blade, kGrassLit);
  }
}

void CarveTorch(Image& image) {
  const auto post = [&](int reach, int top, int bottom, Colour lit, Colour middle, Colour dark) {
    Fill(image, kTorch - reach, top, 2 * reach, bottom - top, middle);
    Fill(image, kTorch - reach, top, kGrain + 1, bottom - top, lit);
    Fill(image, kTorch + reach - kGrain - 1, top, kGrain + 1, bottom - top, dark);
  };
  post(10, kTorchTop, kBottom, kWoodLit, kWood, kWoodDark);
  for (int y = kTorchTop + 32; y < kBottom - 12; y += 17) {
    Fill(image, kTorch - 4 + int(Chance(0, y) * 6), y, 2, 11, kWoodDark);
  }
  post(15, kTorchTop, kTorchTop + 9, {255, 226, 130, 255}, {242, 179, 61, 255}, {186, 118, 40, 255});
  post(13, kTorchTop + 9, kTorchTop + 18, kStoneDark, kSide, kInk);
  post(12, kTorchTop + 18, kTorchTop + 23, {255, 226, 130, 255}, {242, 179, 61, 255}, {186, 118, 40, 255});
}

void LightFlame(Image& image) {
  constexpr int kLines = int(std::size(kFlame)), kColumns = int(kFlame[0].size());
  for (int line = 0; line < kLines; line++) {
    for (int column = 0; column < kColumns; column++) {
      // The place in this word picks the colour from kHeat, so both must keep the same order; a
      // dot gives npos and is skipped.
      const size_t heat = std::string_view("royw").find(kFlame[line][size_t(column)]);
      constexpr Colour kHeat[] = {{238, 92, 40, 255}, {255, 150, 42, 255}, {255, 214, 74, 255}, {255, 250, 214, 255}};
      if (heat >= std::size(kHeat)) continue;
      Fill(image, kTorch - kColumns * kGrain / 2 + column * kGrain, kTorchTop - (kLines - line) * kGrain, kGrain,
           kGrain, kHeat[heat]);
    }
  }
}

// 1 in the flame, 0 from `reach` on.
float Warmth(int x, int y, float reach) {
  // Squaring makes it fall fast at first: half way to `reach` 0.25 is left.
  const float near = std::max(0.0f, 1 - std::hypot(float(x - kTorch), float(y - kFlameMiddle)) / reach);
  return near * near;
}

// What is painted reaches back, down and to the right, and gets a dark line all round.
Image Thicken(const Image& front) {
  const auto isPainted = [](const Image& image, int x, int y) {
    return x >= 0 && y >= 0 && x < kWidth && y < kHeight && image.At(x, y).alpha > 0;
  };
  Image body = front;
  ForEachPixel([&](int x, int y) {
    // Looks up and left for a painted front pixel, the nearest first: at 9 steps it is 9 higher
    // and 3 to the left. It reads `front`, as depth already painted would otherwise throw more
    // depth.
    for (int back = 1; back <= kThickness && body.At(x, y).alpha == 0; back++) {
      if (y - back < kTop || !isPainted(front, x - back / 3, y - back)) continue;
      body.At(x, y) = back <= 2 ? kInk : Mix(kSide, kInk, 0.5f * float(back) / kThickness);
    }
  });
  // A copy, so that the line is measured from the body and does not grow from itself.
  Image outlined = body;
  ForEachPixel([&](int x, int y) {
    for (int dy = -kOutline; dy <= kOutline; dy++) {
      for (int dx = -kOutline; dx <= kOutline; dx++) {
        const bool isCorner = std::abs(dx) + std::abs(dy) > kOutline + 2;
        if (!isCorner && body.At(x, y).alpha == 0 && isPainted(body, x + dx, y + dy)) outlined.At(x, y) = kInk;
      }
    }
  });
  return outlined;
}

}  // namespace

Image PaintLogo() {
  Image front(kWidth, kHeight);
  ForEachPixel([&](int x, int y) { front.At(x, y) = IsStone(x, y) ? StoneAt(x, y) : Colour{0, 0, 0, 0}; });
  ForEachPixel([&](int x, int y) {
    if (front.At(x, y).alpha > 0) front.At(x, y) = Mix(front.At(x, y), kGlow, 0.9f * Warmth(x, y, 210));
  });
  GrowGrass(front);
  CarveTorch(front);

  Image logo = Thicken(front);
  ForEachPixel([&](int x, int y) {
    // The flame's middle is kFlameMiddle below the upper edge, so with this reach the halo ends
    // just there. It must wait for Thicken, which would take its faint pixels for painted ones.
    const auto halo = uint8_t(255 * Warmth(x, y, kFlameMiddle));
    if (logo.At(x, y).alpha == 0) logo.At(x, y) = {kGlow.red, kGlow.green, kGlow.blue, halo};
  });
  LightFlame(logo);
  return logo;
}
