/*
 * Builds each page by working out which texel every page pixel shows: dividing page coordinates by
 * the scale turns a texel into a square block. The sheet and tile pages send their texels through
 * OnGround, so clear parts come out opaque, while the page of figures copies visible texels onto a
 * plain background.
 */
#include "Look.h"

#include <algorithm>

namespace {

// Clear texels show a chequered ground.
Colour OnGround(Colour colour, int x, int y) {
  if (colour.alpha == 255) return colour;
  // The squares are 8 page pixels wide at any scale. A value of 200 with alpha 128 on ground 96
  // becomes (200 * 128 + 96 * 127) / 255 = 148.
  const int ground = (x / 8 + y / 8) % 2 ? 84 : 96;
  const auto mix = [&](uint8_t value) { return uint8_t((value * colour.alpha + ground * (255 - colour.alpha)) / 255); };
  return {mix(colour.red), mix(colour.green), mix(colour.blue), 255};
}

}  // namespace

Image EnlargedSheet(const Image& sheet, int scale) {
  Image page(sheet.width * scale, sheet.height * scale);
  for (int y = 0; y < page.height; y++)
    for (int x = 0; x < page.width; x++) page.At(x, y) = OnGround(sheet.At(x / scale, y / scale), x, y);
  return page;
}

Image Tiles(const Image& sheet, const Sheet& layout, const Places& places, const std::vector<std::string>& tiles,
            int repeat, int scale) {
  constexpr int kColumns = 6, kGap = 8;
  const int width = layout.tileWidth * repeat * scale, height = layout.tileHeight * repeat * scale;
  // Rounds up: 7 tiles need (7 + 5) / 6 = 2 rows. An empty list gives a page without size.
  const int rows = (int(tiles.size()) + kColumns - 1) / kColumns;
  const int columns = std::min<int>(kColumns, tiles.size());
  Image page(columns * (width + kGap), rows * (height + kGap));
  for (size_t i = 0; i < tiles.size(); i++) {
    const Tile place = FindTile(places, tiles[i]);
    const int left = i % kColumns * (width + kGap), top = i / kColumns * (height + kGap);
    for (int y = 0; y < height; y++) {
      for (int x = 0; x < width; x++) {
        // The division comes before the remainder: at scale 4 with tiles 16 wide, x = 70 falls on
        // texel 17 % 16 = 1, in the second copy.
        const Colour texel = sheet.At(place.column * layout.tileWidth + x / scale % layout.tileWidth,
                                      place.row * layout.tileHeight + y / scale % layout.tileHeight);
        page.At(left + x, top + y) = OnGround(texel, x, y);
      }
    }
  }
  return page;
}

Image Figures(const Image& skins, int scale) {
  struct Part {
    int fromX, fromY, width, height, toX, toY;
  };
  // clang-format off
  constexpr Part kParts[] = {
      // head                  body                      arms                                              legs
      {16, 16, 16, 16,  8, 0}, {40, 40, 16, 24,  8, 16}, { 88, 40, 8, 24,  0, 16}, { 88, 40, 8, 24, 24, 16}, { 8, 40, 8, 24,  8, 40}, { 8, 40, 8, 24, 16, 40},
      {32, 16, 16, 16, 30, 0},                           { 96, 40, 8, 24, 34, 16},                           {16, 40, 8, 24, 34, 40},
      {48, 16, 16, 16, 52, 0}, {64, 40, 16, 24, 52, 16}, {104, 40, 8, 24, 44, 16}, {104, 40, 8, 24, 68, 16}, {24, 40, 8, 24, 52, 40}, {24, 40, 8, 24, 60, 40},
  };
  // clang-format on
  constexpr int kWidth = 128, kHeight = 64, kAcross = 84, kDown = 70, kMargin = 3, kColumns = 6, kRows = 4;
  Image page(kColumns * kAcross * scale, kRows * kDown * scale);
  std::fill(page.pixels.begin(), page.pixels.end(), Colour{140, 166, 178, 255});
  // Skins lie 4 across and 6 down, so the image must be at least 512x384, but the figures stand 6
  // across. Skin 7, in column 3 of row 1, is drawn in column 1 of row 1, at left 87 and top 73.
  for (int i = 0; i < kColumns * kRows; i++) {
    const int left = i % kColumns * kAcross + kMargin, top = i / kColumns * kDown + kMargin;
    for (const Part& part : kParts) {
      for (int y = 0; y < part.height * scale; y++) {
        for (int x = 0; x < part.width * scale; x++) {
          const Colour texel =
              skins.At(i % 4 * kWidth + part.fromX + x / scale, i / 4 * kHeight + part.fromY + y / scale);
          if (texel.alpha) page.At((left + part.toX) * scale + x, (top + part.toY) * scale + y) = texel;
        }
      }
    }
  }
  return page;
}
