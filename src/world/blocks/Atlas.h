// The textures from which blocks and items are drawn: squares of 16 x 16 tiles, row 0 on top. Every texture pack has
// the same tiles at the same places, so a rectangle holds in all of them.
#pragma once

#include <cstdint>

#include "engine/Maths.h"

// Also the list of a mesh that takes the triangles.
enum class Atlas : uint8_t { Opaque, Transparent, Translucent, Item };

struct Tile {
  uint8_t column = 0, row = 0;
};

// The part of the texture that a tile covers, or that many tiles from an offset in it.
constexpr Rectangle TileRectangle(Tile tile, Vector2 offset = {0, 0}, float width = 1, float height = 1) {
  constexpr float kTiles = 16;
  float left = tile.column + offset.x, top = tile.row + offset.y;
  return {left / kTiles, 1 - (top + height) / kTiles, width / kTiles, height / kTiles};
}
