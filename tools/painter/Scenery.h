#pragma once

#include <functional>

#include "Diorama.h"
#include "Sheets.h"

// Landscapes made of the game's own blocks.

// Hills, a shore, trees, a quarry with ores and a house, by day and by night: how a texture pack looks in the game.
Image PackSample(const Image& blocks, const Places& places);

// The pictures around the game: its icon, its name built of earth and grass, and three layers of hills at dusk.
struct Postcard {
  const char* name;  // of the PNG
  Image (*paint)(const Image& blocks, const Places& places);
};
extern const std::vector<Postcard> allPostcards;
