#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "Canvas.h"

// A picture made of tiles that the game cuts out by column and row. Which tile lies where is written in a text file
// that looks like the sheet: rows of recipe names, "-" for an empty place. A recipe named "finish" is painted over
// every tile.
struct Sheet {
  std::string name;    // of the PNG
  std::string places;  // the text file; without one the picture is a single tile with the sheet's own name
  int tileWidth, tileHeight;
  std::vector<std::string> folders;  // of recipes; later ones replace what earlier ones say
  std::filesystem::path body;        // for the skins of a creature: how it is built; names them too
};

// Every sheet of the game, with one for each folder of skins and each creature of assets/models.
std::vector<Sheet> AllSheets(const std::filesystem::path& recipes);

using Places = std::vector<std::vector<std::string>>;
Places ReadPlaces(const std::filesystem::path& recipes, const Sheet& sheet);

// Where a tile lies in its sheet.
struct Tile {
  uint8_t column, row;
};
Tile FindTile(const Places& places, const std::string& name);

Image PaintSheet(const std::filesystem::path& recipes, const Sheet& sheet);

void SavePng(const Image& image, const std::filesystem::path& file);
