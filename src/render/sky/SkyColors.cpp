#include "render/sky/SkyColors.h"

#include <cmath>

namespace {

struct Row {
  float hour;
  SkyColors colors;
};

// clang-format off
constexpr Row kDay[] = {
    // hour    horizon          overhead         glow                  light            clouds
    { 0.0f, {{ 40,  54,  92}, { 10,  17,  44}, {  0,   0,   0,   0}, {190, 210, 255}, { 66,  80, 122}}},
    { 4.0f, {{ 42,  56,  94}, { 12,  20,  50}, {110,  80,  90,   0}, {190, 210, 255}, { 70,  84, 126}}},
    { 5.0f, {{142, 118, 142}, { 44,  62, 116}, {255, 150, 100, 190}, {222, 212, 240}, {188, 142, 152}}},
    { 6.0f, {{248, 206, 168}, { 98, 142, 208}, {255, 212, 140, 220}, {255, 236, 214}, {255, 232, 212}}},
    { 7.5f, {{190, 214, 234}, { 82, 138, 212}, {255, 240, 200, 110}, {255, 252, 246}, {255, 252, 248}}},
    { 9.0f, {{183, 212, 236}, { 76, 134, 212}, {255, 250, 230,  70}, {255, 255, 255}, {255, 255, 255}}},
    {15.0f, {{183, 212, 236}, { 76, 134, 212}, {255, 250, 230,  70}, {255, 255, 255}, {255, 255, 255}}},
    {16.7f, {{226, 218, 198}, { 84, 132, 204}, {255, 226, 170, 150}, {255, 248, 234}, {255, 248, 238}}},
    {18.0f, {{250, 198, 146}, { 92, 124, 190}, {255, 190, 104, 230}, {255, 228, 198}, {255, 220, 190}}},
    {19.0f, {{196, 124, 118}, { 50,  62, 122}, {255, 128,  70, 210}, {240, 206, 206}, {232, 152, 138}}},
    {20.0f, {{ 52,  62, 104}, { 14,  22,  56}, {130,  70,  80,   0}, {192, 208, 255}, { 84,  90, 136}}},
    {24.0f, {{ 40,  54,  92}, { 10,  17,  44}, {  0,   0,   0,   0}, {190, 210, 255}, { 66,  80, 122}}},
};
// clang-format on

}  // namespace

SkyColors SkyColors::At(TimeDate time) {
  const float hour = std::fmod(time.Normalized() * 24 + 6, 24.0f);
  const Row* after = kDay + 1;
  while (after->hour < hour) ++after;
  const Row& before = after[-1];
  const float part = (hour - before.hour) / (after->hour - before.hour);
  const SkyColors &from = before.colors, &to = after->colors;
  return {Blended(from.horizon, to.horizon, part), Blended(from.overhead, to.overhead, part),
          Blended(from.glow, to.glow, part), Blended(from.light, to.light, part),
          Blended(from.clouds, to.clouds, part)};
}
