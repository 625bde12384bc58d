#include "driver/ContactSheet.h"

#include <algorithm>

#include "engine/drawing/Texture.h"
#include "engine/platform/Folders.h"

void ContactSheet::Add(const Texture& picture) {
  Picture small{picture.Width() / _timesSmaller, picture.Height() / _timesSmaller};
  for (int y = 0; y < small.height; y++) {
    for (int x = 0; x < small.width; x++) {
      glm::ivec3 sum(0);
      for (int i = 0; i < _timesSmaller * _timesSmaller; i++) {
        const Color pixel = picture.Pixel(x * _timesSmaller + i % _timesSmaller, y * _timesSmaller + i / _timesSmaller);
        sum += glm::ivec3(pixel.r, pixel.g, pixel.b);
      }
      sum /= _timesSmaller * _timesSmaller;
      small.pixels.push_back({uint8_t(sum.r), uint8_t(sum.g), uint8_t(sum.b)});
    }
  }
  _pictures.push_back(std::move(small));
}

void ContactSheet::Save(const std::filesystem::path& file) const {
  constexpr int kGap = 4;
  if (_pictures.empty()) return;
  const int count = int(_pictures.size()), rows = (count + _columns - 1) / _columns;
  const int cellWidth = _pictures[0].width + kGap, cellHeight = _pictures[0].height + kGap;
  const int width = _columns * cellWidth;
  std::vector<Color> pixels(size_t(width * rows * cellHeight), Color{0, 0, 0});
  for (int i = 0; i < count; i++) {
    const Picture& picture = _pictures[size_t(i)];
    const int left = i % _columns * cellWidth, bottom = (rows - 1 - i / _columns) * cellHeight;
    for (int y = 0; y < picture.height; y++) {
      std::copy_n(picture.pixels.begin() + y * picture.width, picture.width,
                  pixels.begin() + (bottom + y) * width + left);
    }
  }
  Folders::ReplaceFile(file, Texture(width, rows * cellHeight, std::move(pixels)).ToPng());
}
