#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Canvas.h"

// A small world of blocks, seen as the game shows it: for judging textures, and for the pictures around the game.
//   Diorama world(atlas, 32, 16, 32);
//   world.At(3, 0, 5) = world.Kind({0, 0}, {3, 0}, {2, 0});
//   Image picture = world.Photograph(640, 360, {eye, target, 60});
class Diorama {
 public:
  struct Vector {
    float x, y, z;
  };
  struct Camera {
    Vector eye, target;
    float angle = 60;                // degrees from top to bottom
    Colour sky{150, 196, 235, 255};  // also the colour of the fog
    float fogEnd = 90;               // in blocks
    std::array<float, 3> light = {1, 1, 1};
    bool isClear = false;  // without sky, for pictures that stand on something else
  };
  struct Tile {
    uint8_t column, row;
  };

  // The atlas has 16 x 16 tiles.
  Diorama(const Image& atlas, int width, int height, int depth);

  // A new kind of block from its top, side and bottom.
  uint8_t Kind(Tile top, Tile side, Tile bottom);
  uint8_t& At(int x, int y, int z);
  // Water adds its colour to what lies below it.
  void SetWater(uint8_t kind) { _water = kind; }

  Image Photograph(int width, int height, const Camera& camera) const;

 private:
  bool Contains(int x, int y, int z) const;
  Colour Look(const Camera& camera, Vector from, Vector direction) const;

  const Image& _atlas;
  int _width, _height, _depth;
  uint8_t _water = 0;
  std::vector<std::array<Tile, 3>> _kinds{1};  // 0 is air
  std::vector<uint8_t> _blocks;
};
