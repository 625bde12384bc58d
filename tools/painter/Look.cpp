#include "Look.h"

#include <algorithm>
#include <cmath>

#include "Diorama.h"
#include "Recipes.h"

namespace {

Diorama::Tile Find(const Places& places, const std::string& name) {
  for (size_t row = 0; row < places.size(); row++)
    for (size_t column = 0; column < places[row].size(); column++)
      if (places[row][column] == name) return {static_cast<uint8_t>(column), static_cast<uint8_t>(row)};
  throw RecipeError("there is no tile \"" + name + "\"");
}

// Clear texels show a chequered ground.
Colour OnGround(Colour colour, int x, int y) {
  if (colour.alpha == 255) return colour;
  const int ground = (x / 8 + y / 8) % 2 ? 84 : 96;
  const auto mix = [&](uint8_t value) {
    return static_cast<uint8_t>((value * colour.alpha + ground * (255 - colour.alpha)) / 255);
  };
  return {mix(colour.red), mix(colour.green), mix(colour.blue), 255};
}

void Put(Image& page, const Image& picture, int left, int top) {
  for (int y = 0; y < picture.height; y++)
    for (int x = 0; x < picture.width; x++) page.At(left + x, top + y) = picture.At(x, y);
}

class Land {
 public:
  Land(const Image& blocks, const Places& places) : _places(places), _world(blocks, kSize, 40, kSize) {
    const uint8_t grass = _world.Kind(Find(places, "grass-top"), Find(places, "grass-side"), Find(places, "earth"));
    const uint8_t earth = Plain("earth"), stone = Plain("stone"), sand = Plain("sand"), water = Plain("water");
    const uint8_t ores[] = {Plain("coal-ore"),    Plain("iron-ore"),     Plain("gold-ore"),
                            Plain("diamond-ore"), Plain("redstone-ore"), Plain("lapis-ore")};
    _world.SetWater(water);
    for (int x = 0; x < kSize; x++) {
      for (int z = 0; z < kSize; z++) {
        const int top = Height(x, z);
        for (int y = 0; y <= top; y++) {
          const bool isOre = (x * 7 + y * 3 + z * 5) % 11 == 0;
          _world.At(x, y, z) = y == top      ? (top <= kShore ? sand
                                                : top > 19    ? stone
                                                              : grass)
                               : y > top - 3 ? earth
                               : isOre       ? ores[(x + y + z) % 6]
                                             : stone;
        }
        for (int y = top + 1; y < kShore; y++) _world.At(x, y, z) = water;
        if (x >= 28 && x < 33 && z >= 14 && z < 42)
          for (int y = top - 7; y < 40; y++) _world.At(x, y, z) = 0;
      }
    }
    for (const auto& [x, z] : {std::pair{40, 44}, {56, 46}, {36, 55}, {60, 60}, {45, 62}, {70, 50}, {22, 44}})
      PlantTree(x, z);
    BuildHouse(45, 33);
  }

  Image View(Diorama::Vector eye, Diorama::Vector target, bool isNight) const {
    Diorama::Camera camera;
    camera.eye = eye;
    camera.target = target;
    if (isNight) {
      camera.sky = {24, 30, 56, 255};
      camera.light = {0.36f, 0.38f, 0.46f};
    }
    return _world.Photograph(900, 540, camera);
  }

 private:
  static constexpr int kSize = 96, kShore = 8;

  static int Height(int x, int z) {
    if (x > 34 && x < 58 && z > 18 && z < 42) return 11;  // where the house stands
    return static_cast<int>(9 + 5 * std::sin(x * 0.11f + 1) * std::cos(z * 0.09f) +
                            3.5f * std::sin(x * 0.23f + z * 0.17f) + z * 0.07f);
  }

  uint8_t Plain(const std::string& tile) {
    const Diorama::Tile place = Find(_places, tile);
    return _world.Kind(place, place, place);
  }

  void PlantTree(int x, int z) {
    const uint8_t trunk = _world.Kind(Find(_places, "log-end"), Find(_places, "log-side"), Find(_places, "log-end"));
    const uint8_t leaves = Plain("leaves");
    const int ground = Height(x, z);
    for (int up = 4; up < 8; up++) {
      const int reach = up < 6 ? 2 : 1;
      for (int dx = -reach; dx <= reach; dx++)
        for (int dz = -reach; dz <= reach; dz++)
          if (up % 2 || std::abs(dx) < reach || std::abs(dz) < reach) _world.At(x + dx, ground + up, z + dz) = leaves;
    }
    for (int up = 1; up < 6; up++) _world.At(x, ground + up, z) = trunk;
  }

  void BuildHouse(int left, int front) {
    const uint8_t trunk = _world.Kind(Find(_places, "log-end"), Find(_places, "log-side"), Find(_places, "log-end"));
    const uint8_t cobble = Plain("cobble"), planks = Plain("planks"), glass = Plain("glass"), bricks = Plain("bricks");
    const uint8_t lower = Plain("wood-door-lower"), upper = Plain("wood-door-upper");
    const int floor = Height(left + 3, front + 3);
    for (int x = 0; x < 7; x++) {
      for (int z = 0; z < 6; z++) {
        const bool isEnd = x == 0 || x == 6, isWall = isEnd || z == 0 || z == 5;
        const bool isCorner = isEnd && (z == 0 || z == 5);
        for (int up = -3; up < 7; up++) {
          const bool isDoor = x == 3 && z == 0;
          _world.At(left + x, floor + up, front + z) = up <= 0    ? cobble
                                                       : up >= 4  ? (up == 4 ? bricks : 0)
                                                       : !isWall  ? 0
                                                       : isCorner ? trunk
                                                       : isDoor   ? (up == 1   ? lower
                                                                     : up == 2 ? upper
                                                                               : planks)
                                                       : up == 2  ? glass
                                                                  : planks;
        }
      }
    }
  }

  const Places& _places;
  Diorama _world;
};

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
  const int rows = (static_cast<int>(tiles.size()) + kColumns - 1) / kColumns;
  const int columns = std::min<int>(kColumns, tiles.size());
  Image page(columns * (width + kGap), rows * (height + kGap));
  for (size_t i = 0; i < tiles.size(); i++) {
    const Diorama::Tile place = Find(places, tiles[i]);
    const int left = i % kColumns * (width + kGap), top = i / kColumns * (height + kGap);
    for (int y = 0; y < height; y++) {
      for (int x = 0; x < width; x++) {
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
  constexpr Part kParts[] = {
      {16, 16, 16, 16, 8, 0},   {40, 40, 16, 24, 8, 16},  {88, 40, 8, 24, 0, 16},  {88, 40, 8, 24, 24, 16},
      {8, 40, 8, 24, 8, 40},    {8, 40, 8, 24, 16, 40},   {48, 16, 16, 16, 44, 0}, {64, 40, 16, 24, 44, 16},
      {104, 40, 8, 24, 36, 16}, {104, 40, 8, 24, 60, 16}, {24, 40, 8, 24, 44, 40}, {24, 40, 8, 24, 52, 40},
  };
  constexpr int kWidth = 128, kHeight = 64, kFigure = 72, kColumns = 8;
  const int count = (skins.width / kWidth) * (skins.height / kHeight);
  Image page(kColumns * kFigure * scale, count / kColumns * (kHeight + 6) * scale);
  for (int i = 0; i < count; i++) {
    for (const Part& part : kParts) {
      for (int y = 0; y < part.height * scale; y++) {
        for (int x = 0; x < part.width * scale; x++) {
          const Colour texel =
              skins.At(i % 4 * kWidth + part.fromX + x / scale, i / 4 * kHeight + part.fromY + y / scale);
          page.At((i % kColumns * kFigure + part.toX) * scale + x,
                  (i / kColumns * (kHeight + 6) + part.toY) * scale + y) = texel;
        }
      }
    }
  }
  return page;
}

Image Landscape(const Image& blocks, const Places& places) {
  const Land land(blocks, places);
  Image page(1800, 1080);
  Put(page, land.View({42.5f, 14.2f, 22}, {48.2f, 12.8f, 34}, false), 0, 0);
  Put(page, land.View({20, 24, 5}, {46, 8, 50}, false), 900, 0);
  Put(page, land.View({30.5f, 10.5f, 18}, {31.5f, 9.5f, 30}, false), 0, 540);
  Put(page, land.View({20, 24, 5}, {46, 8, 50}, true), 900, 540);
  return page;
}
