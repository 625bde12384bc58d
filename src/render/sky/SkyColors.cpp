/*
 * Looks up the sky's colours in a table by hour and blends the two rows round the given time. The
 * table must begin at 0, end at 24 and have hours that rise strictly, as the search has no other
 * end and the blend divides by the gap between rows. Its first and last rows are alike, so that
 * nothing jumps at midnight.
 */
#include "render/sky/SkyColors.h"

#include <cmath>

namespace {

struct Row {
  float hour;
  SkyColors colors;
};

// clang-format off
constexpr Row kDay[] = {
    // hour    overhead         glow                  light
    { 0.0f, {{ 10,  17,  44}, {  0,   0,   0,   0}, {190, 210, 255}}},
    { 4.0f, {{ 12,  20,  50}, {110,  80,  90,   0}, {190, 210, 255}}},
    { 5.0f, {{ 44,  62, 116}, {255, 150, 100, 190}, {222, 212, 240}}},
    { 6.0f, {{ 98, 142, 208}, {255, 212, 140, 220}, {255, 236, 214}}},
    { 7.5f, {{ 82, 138, 212}, {255, 240, 200, 110}, {255, 252, 246}}},
    { 9.0f, {{ 76, 134, 212}, {255, 250, 230,  70}, {255, 255, 255}}},
    {15.0f, {{ 76, 134, 212}, {255, 250, 230,  70}, {255, 255, 255}}},
    {16.7f, {{ 84, 132, 204}, {255, 226, 170, 150}, {255, 248, 234}}},
    {18.0f, {{ 92, 124, 190}, {255, 190, 104, 230}, {255, 228, 198}}},
    {19.0f, {{ 50,  62, 122}, {255, 128,  70, 210}, {240, 206, 206}}},
    {20.0f, {{ 14,  22,  56}, {130,  70,  80,   0}, {192, 208, 255}}},
    {24.0f, {{ 10,  17,  44}, {  0,   0,   0,   0}, {190, 210, 255}}},
};
// clang-format on

}  // namespace

SkyColors SkyColors::At(TimeDate time) {
  // A Normalized of 0 stands for six o'clock, so 0.25 gives 12 and 0.75 gives 0.
  const float hour = std::fmod(time.Normalized() * 24 + 6, 24.0f);
  const Row* after = kDay + 1;
  while (after->hour < hour) ++after;
  const Row& before = after[-1];
  // 17.35 lies between the rows 16.7 and 18, and 0.65 / 1.3 gives 0.5, an even blend.
  const float part = (hour - before.hour) / (after->hour - before.hour);
  const SkyColors &from = before.colors, &to = after->colors;
  return {Blended(from.overhead, to.overhead, part), Blended(from.glow, to.glow, part),
          Blended(from.light, to.light, part)};
}
