/*
 * Builds small worlds of blocks from height functions and photographs them, for the icon, the
 * hills of the backdrop and the sample of a texture pack. A painter hands its ground function to
 * Land, which fills the columns, then carves or adds trees and a house, and at last asks the world
 * for a picture. Trees and houses take their height from the same function and not from the
 * blocks, so carving does not move them. The title alone goes another way, through PaintLogo.
 */
#include "Scenery.h"

#include <algorithm>
#include <cmath>

#include "Logo.h"
#include "Recipes.h"

namespace {

using Ground = std::function<int(int x, int z)>;  // the height of the uppermost block

// Builds a land from a height for each column, and things that stand on it.
class Land {
 public:
  // A negative height leaves its column empty, which is how islands and strips get their edges.
  // Other heights have to stay below 40, the height of the world, with room for what is built on
  // them.
  Land(const Image& blocks, const Places& places, int size, int shore, Ground ground)
      : world(blocks, size, 40, size), _places(places), _ground(std::move(ground)) {
    const uint8_t grass = Kind("grass-top", "grass-side", "earth");
    const uint8_t earth = Kind("earth"), stone = Kind("stone"), sand = Kind("sand"), water = Kind("water");
    const uint8_t ores[] = {Kind("coal-ore"),    Kind("iron-ore"),     Kind("gold-ore"),
                            Kind("diamond-ore"), Kind("redstone-ore"), Kind("lapis-ore")};
    world.SetWater(water);
    for (int x = 0; x < size; x++) {
      for (int z = 0; z < size; z++) {
        const int top = _ground(x, z);
        if (top < 0) continue;
        for (int y = 0; y <= top - 3; y++) {
          // A fixed pattern instead of chance, so the same land comes out each time. Along each
          // axis one block in eleven is ore: x=1, y=0, z=3 gives 22, a multiple of 11, and 4 % 6
          // picks the redstone.
          const bool isOre = (x * 7 + y * 3 + z * 5) % 11 == 0;
          world.At(x, y, z) = isOre ? ores[(x + y + z) % 6] : stone;
        }
        for (int y = std::max(0, top - 2); y < top; y++) world.At(x, y, z) = earth;
        world.At(x, top, z) = top <= shore ? sand : top > kTreeLine ? stone : grass;
        // Water ends one block below `shore`: with shore 12 and a bed at 10 there is water at 11
        // only, and the sand of height 12 stands just above it.
        for (int y = top + 1; y < shore; y++) world.At(x, y, z) = water;
      }
    }
  }

  // FindTile throws for a name that is not in the places, and the constructor asks for all the
  // ores, so even a land that shows none needs them on its sheet.
  uint8_t Kind(const std::string& top, const std::string& side, const std::string& bottom) {
    return world.Kind(FindTile(_places, top), FindTile(_places, side), FindTile(_places, bottom));
  }
  uint8_t Kind(const std::string& tile) { return Kind(tile, tile, tile); }

  // With height 5 the crown is five blocks wide at 4 and 5 and three wide at 6 and 7; the even
  // layers, 4 and 6, lose their corners. Leaves outside the world are dropped, but the trunk is
  // set without that test, so x and z must lie on the land.
  void PlantTree(int x, int z, int height = 5) {
    const uint8_t trunk = Kind("log-end", "log-side", "log-end"), leaves = Kind("leaves");
    const int ground = _ground(x, z);
    for (int up = height - 1; up <= height + 2; up++) {
      const int reach = up <= height ? 2 : 1;
      for (int dx = -reach; dx <= reach; dx++) {
        for (int dz = -reach; dz <= reach; dz++) {
          const bool isCorner = std::abs(dx) == reach && std::abs(dz) == reach;
          if ((isCorner && up % 2 == 0) || !world.Contains(x + dx, ground + up, z + dz)) continue;
          world.At(x + dx, ground + up, z + dz) = leaves;
        }
      }
    }
    // After the leaves, because the trunk takes the middle of the two lower layers; the two upper
    // ones close over it.
    for (int up = 1; up <= height; up++) world.At(x, ground + up, z) = trunk;
  }

  // Five by five, with its door to the smaller z and a roof of steps.
  void BuildHouse(int left, int front, const std::string& roofTile) {
    const uint8_t trunk = Kind("log-end", "log-side", "log-end"), cobble = Kind("cobble"), planks = Kind("planks");
    const uint8_t glass = Kind("glass"), roof = Kind(roofTile);
    // The whole house stands at the height of the ground below its door, so the land should be
    // level there.
    const int floor = _ground(left + 2, front);
    for (int x = 0; x < 5; x++) {
      for (int z = 0; z < 5; z++) {
        world.At(left + x, floor, front + z) = cobble;
        const bool isEndX = x == 0 || x == 4, isEndZ = z == 0 || z == 4;
        if (!isEndX && !isEndZ) continue;
        for (int up = 1; up <= 3; up++) world.At(left + x, floor + up, front + z) = isEndX && isEndZ ? trunk : planks;
        if (x == 2 || z == 2) world.At(left + x, floor + 2, front + z) = glass;
      }
    }
    // The door replaces the planks and the pane that the loop has just put into the middle of the
    // front wall.
    world.At(left + 2, floor + 1, front) = Kind("planks", "wood-door-lower", "planks");
    world.At(left + 2, floor + 2, front) = Kind("planks", "wood-door-upper", "planks");
    // Each step is one block higher and one narrower on both sides: x from -1 to 5 at floor + 3,
    // then at last x = 2 alone at floor + 6. Roof blocks reach one beyond the walls all around,
    // and planks close the gables at z 0 and 4.
    for (int step = 0; step < 4; step++) {
      for (int x = -1 + step; x <= 5 - step; x++) {
        for (int z = -1; z <= 5; z++) {
          const bool isGable = x != -1 + step && x != 5 - step;
          if (isGable && z != 0 && z != 4) continue;
          world.At(left + x, floor + 3 + step, front + z) = isGable ? planks : roof;
        }
      }
    }
  }

  Diorama world;

 private:
  static constexpr int kTreeLine = 19;

  // Only a reference, so the places must outlive the land.
  const Places& _places;
  Ground _ground;
};

constexpr Colour kEveningLight{255, 236, 208, 255};

Image PaintIcon(const Image& blocks, const Places& places) {
  // A round island that ends in a point below, with a lake in front.
  constexpr int kSize = 15, kTop = 12;
  const auto ground = [](int x, int z) {
    if (std::hypot(x - 7.0f, z - 7.0f) > 7.3f) return -1;
    const float fromLake = std::hypot((x - 8.5f) * 0.75f, z - 4.2f);
    return fromLake < 2.3f ? kTop - 2 : fromLake < 3.2f ? kTop : kTop + 1;
  };
  Land land(blocks, places, kSize, kTop, ground);
  for (int x = 0; x < kSize; x++) {
    for (int z = 0; z < kSize; z++) {
      const float fromMiddle = std::hypot(x - 7.0f, z - 7.0f);
      // The underside rises towards the rim, and the remainder makes it ragged. At the middle the
      // depth is 9 + 2 = 11 and nothing is cleared; at x=0, z=7 it is 1, so all below 10 goes.
      const int depth = int(9 - fromMiddle * 1.1f + ((x * 5 + z * 3) % 3));
      for (int y = 0; y < kTop - 1 - depth; y++) land.world.At(x, y, z) = 0;
    }
  }
  land.BuildHouse(2, 8, "bricks");
  land.PlantTree(11, 10, 4);

  Diorama::Camera camera;
  camera.eye = {27, 28, -20};
  camera.target = {7.6f, 11.6f, 7.4f};
  camera.angle = 31;
  camera.sun = {0.35f, 0.8f, -0.55f};
  camera.light = kEveningLight;
  camera.hasSky = false;
  return land.world.Photograph(512, 512, camera, 2);
}

Image PaintTitle(const Image&, const Places&) {
  return PaintLogo();
}

// ---- The backdrop: three strips of one land, seen from one place ----

constexpr int kValley = 240, kMiddle = kValley / 2;

// Haze, from 0 to 1, is what the air before the strip makes of it.
Image PhotographAtDusk(const Land& land, int width, float haze) {
  constexpr Colour kAir{170, 116, 150, 255};
  Diorama::Camera camera;
  // The strips share this camera, so that their pictures fit over each other. They lie one behind
  // the other, at z 20 to 42, 46 to 92 and 108 to 140.
  camera.eye = {kMiddle, 16, 0};
  camera.target = {kMiddle, 17, 40};
  camera.angle = 22;
  camera.fogEnd = 165;  // as far as it sees
  camera.sun = {-0.8f, 0.4f, -0.3f};
  camera.light = {255, 208, 172, 255};
  camera.hasSky = false;
  Image picture = land.world.Photograph(width, width * 460 / 1800, camera, 2);
  // Haze 0 keeps the colour and 1 would give that of the air; at 0.7 a red of 100 comes near 149.
  // Alpha stays as it was photographed.
  const auto mix = [haze](uint8_t own, uint8_t air) { return uint8_t(std::lerp(float(own), float(air), haze)); };
  for (Colour& pixel : picture.pixels)
    pixel = {mix(pixel.red, kAir.red), mix(pixel.green, kAir.green), mix(pixel.blue, kAir.blue), pixel.alpha};
  return picture;
}

Image PaintFarHills(const Image& blocks, const Places& places) {
  const auto ground = [](int x, int z) {
    if (z < 108 || z > 140) return -1;
    const float ridge =
        25 + 6 * std::sin(x * 0.062f - 1.6f) + 3.5f * std::sin(x * 0.17f + z * 0.1f) + 1.5f * std::sin(x * 0.41f);
    // The ridge runs along z = 128 and falls off to both sides. The waves add up to 11 at most, so
    // it stays between 14 and 36 and fits into the world.
    return int(8 + (ridge - 8) * (1 - std::abs(z - 128) / 24.0f));
  };
  return PhotographAtDusk(Land(blocks, places, kValley, 0, ground), 1200, 0.7f);
}

Image PaintMiddleHills(const Image& blocks, const Places& places) {
  const auto ground = [](int x, int z) {
    if (z < 46 || z > 92) return -1;
    const float fromLake = std::hypot((x - kMiddle + 3) * 0.62f, (z - 58) * 0.8f);
    const float hills = 14 + 2.6f * std::sin(x * 0.15f + 1) + 1.6f * std::sin(x * 0.33f + z * 0.2f);
    // Within 9 of the lake's middle the bed is at 6, with water at 7; from there the land rises
    // and is all hills at about 20.
    return int(std::lerp(6.0f, hills, std::clamp((fromLake - 9) * 0.09f, 0.0f, 1.0f)));
  };
  Land land(blocks, places, kValley, 8, ground);
  constexpr int kTrees[][2] = {{-50, 76}, {-42, 68}, {-35, 80}, {-14, 86}, {9, 88},
                               {17, 80},  {36, 72},  {44, 82},  {52, 74}};
  for (const auto& [x, z] : kTrees) land.PlantTree(kMiddle + x, z, 4);
  return PhotographAtDusk(land, 1200, 0.22f);
}

Image PaintNearHills(const Image& blocks, const Places& places) {
  const auto ground = [](int x, int z) {
    const float aside = std::abs(x - kMiddle + 1.0f) + 1.3f * std::sin(z * 0.5f + x * 0.3f);
    // Cuts a notch into the far edge, through which the strips behind can be seen: land ends at z
    // = 33 in the middle and at 36 where `aside` is 5.
    if (z < 20 || z > 42 || (aside < 8 && z > 33 + aside * 0.6f)) return -1;
    return aside > 22 && z > 33 ? 12 : aside > 17 || (aside > 8 && z > 35) ? 11 : 10;
  };
  Land land(blocks, places, kValley, 0, ground);
  land.BuildHouse(kMiddle + 12, 37, "bricks");
  land.PlantTree(kMiddle - 19, 38, 5);
  land.PlantTree(kMiddle + 24, 39, 5);
  return PhotographAtDusk(land, 1800, 0);
}

}  // namespace

const std::vector<Postcard> allPostcards = {{"icon", PaintIcon},
                                            {"title", PaintTitle},
                                            {"hills_far", PaintFarHills},
                                            {"hills_middle", PaintMiddleHills},
                                            {"hills_near", PaintNearHills}};

Image PackSample(const Image& blocks, const Places& places) {
  const auto ground = [](int x, int z) {
    if (x > 34 && x < 58 && z > 18 && z < 42) return 11;  // where the house stands
    return int(9 + 5 * std::sin(x * 0.11f + 1) * std::cos(z * 0.09f) + 3.5f * std::sin(x * 0.23f + z * 0.17f) +
               z * 0.07f);
  };
  Land land(blocks, places, 96, 8, ground);
  // A trench from seven below the surface up to the top of the world, which lays open the stone
  // and ores in its sides. The third picture is taken from inside it.
  for (int x = 28; x < 33; x++)
    for (int z = 14; z < 42; z++)
      for (int y = ground(x, z) - 7; y < 40; y++) land.world.At(x, y, z) = 0;
  for (const auto& [x, z] : {std::pair{40, 44}, {56, 46}, {36, 55}, {60, 60}, {45, 62}, {70, 50}, {22, 44}})
    land.PlantTree(x, z);
  land.BuildHouse(45, 33, "bricks");

  Diorama::Camera day, night;
  night.horizon = night.zenith = {24, 30, 56, 255};
  night.light = {92, 97, 117, 255};
  constexpr int kWidth = 900, kHeight = 540;
  Image page(2 * kWidth, 2 * kHeight);
  // The camera is taken by value, so `day` and `night` keep their own settings from one picture to
  // the next.
  const auto photograph = [&](int column, int row, Diorama::Camera camera, Diorama::Vector eye,
                              Diorama::Vector target) {
    camera.eye = eye;
    camera.target = target;
    const Image picture = land.world.Photograph(kWidth, kHeight, camera);
    for (int y = 0; y < kHeight; y++)
      for (int x = 0; x < kWidth; x++) page.At(column * kWidth + x, row * kHeight + y) = picture.At(x, y);
  };
  photograph(0, 0, day, {42.5f, 14.2f, 24}, {47.2f, 13.4f, 34});
  photograph(1, 0, day, {20, 24, 5}, {46, 8, 50});
  photograph(0, 1, day, {30.5f, 10.5f, 18}, {31.5f, 9.5f, 30});
  // The same eye and target as the second picture, so that day and night can be compared.
  photograph(1, 1, night, {20, 24, 5}, {46, 8, 50});
  return page;
}
