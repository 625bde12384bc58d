#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Sheets.h"

// A small world of blocks, photographed: for judging textures, and for the pictures around the game.
//   Diorama world(blocks, 32, 16, 32);
//   world.At(3, 0, 5) = world.Kind({0, 0}, {3, 0}, {2, 0});
//   Image picture = world.Photograph(640, 360, {.eye = {1, 9, 1}, .target = {16, 4, 16}});
class Diorama {
 public:
  struct Vector {
    float x, y, z;
  };
  struct Camera {
    Vector eye, target;
    float angle = 60;  // degrees from top to bottom
    Colour horizon{150, 196, 235, 255}, zenith = horizon;
    float fogEnd = 90;  // in blocks; the fog has the colour of the horizon
    Colour light{255, 255, 255, 255};
    Vector sun{0, 0, 0};  // the way to it: with one, things throw shadows; without, it is as in the game
    bool hasSky = true;   // without sky the background is clear
  };

  // The atlas has 16 x 16 tiles.
  Diorama(const Image& atlas, int width, int height, int depth);

  // A new kind of block from its top, side and bottom.
  uint8_t Kind(Tile top, Tile side, Tile bottom);
  uint8_t& At(int x, int y, int z);
  bool Contains(int x, int y, int z) const;
  // Water adds its colour to what lies below it.
  void SetWater(uint8_t kind) { _water = kind; }

  // `smooth` looks so many times across and down for each pixel.
  Image Photograph(int width, int height, const Camera& camera, int smooth = 1) const;

 private:
  struct Hit;
  int Index(int x, int y, int z) const;
  bool IsSolid(const int* cell) const;
  Hit Trace(Vector from, Vector direction, float reach, uint8_t inside) const;
  float WayTo(Vector from, Vector direction) const;
  Colour TexelAt(const Hit& hit) const;
  float Openness(const Hit& hit) const;
  std::array<float, 4> Look(const Camera& camera, Vector direction) const;

  const Image& _atlas;
  int _width, _height, _depth;
  uint8_t _water = 0;
  std::vector<std::array<Tile, 3>> _kinds{1};  // 0 is air
  std::vector<uint8_t> _blocks;                // with air all around
};
