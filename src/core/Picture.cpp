#include "core/Picture.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <unordered_map>

#include "core/maths/Vector2i.h"
#include "engine/Errors.h"

namespace {

constexpr Color kTransparent{0, 0, 0, 0};

bool Holds(const TextureArea& area, Vector2 point) {
  return area.StartPoint.x <= point.x && point.x <= area.EndPoint.x && area.StartPoint.y <= point.y &&
         point.y <= area.EndPoint.y;
}

}  // namespace

Picture ResizeTexture(const Picture& source, float scale) {
  // Halves go to the even neighbour, as nearbyint does.
  auto scaled = [=](int length) { return static_cast<int>(std::nearbyint(static_cast<float>(length) * scale)); };
  auto sampled = [](int at, int length, int sourceLength) {
    float place = static_cast<float>(at) / static_cast<float>(length) * static_cast<float>(sourceLength);
    return std::min(static_cast<int>(std::nearbyint(place)), sourceLength - 1);
  };

  Picture target{scaled(source.width), scaled(source.height), {}};
  target.pixels.reserve(static_cast<size_t>(target.width) * static_cast<size_t>(target.height));
  for (int y = 0; y < target.height; ++y) {
    for (int x = 0; x < target.width; ++x) {
      int row = sampled(y, target.height, source.height), column = sampled(x, target.width, source.width);
      target.pixels.push_back(source.pixels[static_cast<size_t>(row * source.width + column)]);
    }
  }
  return target;
}

Picture ReplaceTexture(const Picture& source, int newWidth, int newHeight, std::span<const TextureArea> moveItems) {
  int offset = newWidth * newHeight - source.width * source.height;
  if (offset < 0) throw ArgumentError("newWidth", "The target has fewer pixels than the source");

  Picture target{newWidth, newHeight, std::vector<Color>(static_cast<size_t>(newWidth * newHeight), kTransparent)};
  std::unordered_map<Vector2i, Color> moved;  // by target column and row from the top
  for (int i = 0; i < source.width * source.height; ++i) {
    Color color = source.pixels[static_cast<size_t>(i)];
    Color& stays = target.pixels[static_cast<size_t>(i + offset)];
    stays = color;

    Vector2 point(i % source.width, source.height - 1 - i / source.width);
    for (const TextureArea& area : moveItems) {
      if (!Holds(area, point)) continue;
      if (!area.IsClear) {
        float x = area.IsMirror ? area.EndPoint.x + area.StartPoint.x - point.x : point.x;
        Vector2 destination = Vector2(x, point.y) + area.Shift;
        Vector2i pixel(destination);
        if (Vector2(pixel) == destination) moved.emplace(pixel, color);
      }
      if (area.IsClear || !area.IsCopy) stays = kTransparent;
    }
  }

  for (const auto& [pixel, color] : moved) {
    if (pixel.X < 0 || pixel.X >= newWidth || pixel.Z < 0 || pixel.Z >= newHeight) continue;
    target.pixels[static_cast<size_t>((newHeight - 1 - pixel.Z) * newWidth + pixel.X)] = color;
  }
  return target;
}
