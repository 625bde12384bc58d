/*
 * Lists the sheets of tiles, paints each from its recipes and writes pictures as PNG. AllSheets
 * joins a fixed list with what it finds in the folders of skins and models. PaintSheet reads the
 * recipes of one sheet, asks ReadPlaces which recipe belongs in which cell, and paints each cell
 * on a canvas of its own before copying it into the image. FindTile searches the same places by
 * name, so whoever uses a sheet needs the places it was painted with.
 */
#include "Sheets.h"

#include <SDL_image.h>

#include <cstdio>
#include <fstream>
#include <sstream>

#include "Brush.h"
#include "entities/models/BodyShape.h"

namespace fs = std::filesystem;

namespace {

// clang-format off
const std::vector<Sheet> allSheets = {
    {"blocks_classic",    "blocks/places.txt",         32, 32, {"blocks/classic"}},
    {"blocks_medieval",   "blocks/places.txt",         32, 32, {"blocks/classic", "blocks/medieval"}},
    {"blocks_modern",     "blocks/places.txt",         32, 32, {"blocks/classic", "blocks/modern"}},
    {"blocks_technology", "blocks/places.txt",         32, 32, {"blocks/classic", "blocks/technology"}},
    {"items_classic",     "items/places.txt",          32, 32, {"items/classic"}},
    {"items_medieval",    "items/places.txt",          32, 32, {"items/classic", "items/medieval"}},
    {"items_modern",      "items/places.txt",          32, 32, {"items/classic", "items/modern"}},
    {"items_technology",  "items/places.txt",          32, 32, {"items/classic", "items/technology"}},
    {"cracks",            "effects/cracks/places.txt",  32, 32, {"effects/cracks"}},
    {"moon",              "effects/moon/places.txt",   32, 32, {"effects/moon"}},
    {"sun",               "",                          32, 32, {"effects"}},
    {"star",              "",                          16, 16, {"effects"}},
    {"cursor",            "",                          32, 32, {"effects"}},
    {"smoke",             "",                          16, 16, {"effects"}},
    {"flame",             "",                          16, 16, {"effects"}},
    {"heart",             "",                          16, 16, {"effects"}},
    {"swirl",             "",                          16, 16, {"effects"}},
    {"blast",             "",                          32, 32, {"effects"}},
    {"magic",             "",                          16, 16, {"effects"}},
};
// clang-format on

BodyShape ReadBody(const fs::path& file) {
  // Whatever name BodyShape asks for is looked up as a text file beside this one.
  return BodyShape::Read(file.stem().string(), [&](const std::string& name) {
    std::ifstream stream(file.parent_path() / (name + ".txt"));
    if (!stream) throw RecipeError("there is no body \"" + name + "\"");
    return std::string(std::istreambuf_iterator<char>(stream), {});
  });
}

}  // namespace

std::vector<Sheet> AllSheets(const fs::path& recipes) {
  std::vector<Sheet> sheets = allSheets;
  // The order of a directory is not specified, so nothing may rely on the order of the sheets
  // added here and below.
  for (const auto& entry : fs::directory_iterator(recipes / "skins")) {
    if (!entry.is_directory()) continue;
    const std::string pack = entry.path().filename().string();
    sheets.push_back({"skins_" + pack, "skins/" + pack + "/places.txt", 128, 64, {"skins", "skins/" + pack}});
  }
  for (const auto& entry : fs::directory_iterator(recipes / "../models")) {
    const std::string name = entry.path().stem().string();
    const BodyShape body = ReadBody(entry.path());
    // A body that names another as the owner of its skins gets no sheet of its own.
    if (body.skinsOf != name) continue;
    sheets.push_back({"creature_" + name, "", int(body.skinSize.x), int(body.skinSize.y), {"creatures"}, entry.path()});
  }
  return sheets;
}

Places ReadPlaces(const fs::path& folder, const Sheet& sheet) {
  // Must come before the next test: sheets of creatures have no places file either, and would
  // otherwise ask for a recipe with the name of the sheet.
  if (!sheet.body.empty()) return {ReadBody(sheet.body).skins};
  if (sheet.places.empty()) return {{sheet.name}};
  const fs::path file = folder / sheet.places;
  std::ifstream stream(file);
  if (!stream) throw RecipeError("cannot read " + file.string());
  Places places;
  for (std::string line; std::getline(stream, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    // Comments and empty lines make no row, but a line of spaces makes an empty one and moves the
    // rows after it down.
    places.emplace_back();
    for (std::string name; words >> name;) places.back().push_back(name);
  }
  return places;
}

Tile FindTile(const Places& places, const std::string& name) {
  // If a name occurs twice, the first in reading order counts. Column and row must fit into a
  // byte, so neither may go beyond 255.
  for (size_t row = 0; row < places.size(); row++)
    for (size_t column = 0; column < places[row].size(); column++)
      if (places[row][column] == name) return {uint8_t(column), uint8_t(row)};
  throw RecipeError("there is no tile \"" + name + "\"");
}

Image PaintSheet(const fs::path& folder, const Sheet& sheet) {
  Recipes recipes;
  recipes.Read(folder);
  // The order of the folders matters, since later recipes replace earlier ones: a pack comes after
  // the classic folder that it changes.
  for (const std::string& part : sheet.folders) recipes.Read(folder / part);
  if (!sheet.body.empty()) recipes.AddFrames(ReadBody(sheet.body));
  const Places places = ReadPlaces(folder, sheet);

  size_t columns = 0;
  // The longest row sets the width; rows may differ in length.
  for (const auto& row : places) columns = std::max(columns, row.size());
  Image image(columns * sheet.tileWidth, places.size() * sheet.tileHeight);
  for (size_t row = 0; row < places.size(); row++) {
    for (size_t column = 0; column < places[row].size(); column++) {
      // A dash keeps a cell free without moving its neighbours: in `stone - sand`, with tiles of
      // 32, sand still begins at x = 64.
      if (places[row][column] == "-") continue;
      Canvas canvas(sheet.tileWidth, sheet.tileHeight);
      PaintRecipe(canvas, recipes, places[row][column]);
      // Goes over each finished tile on the same canvas, if one of the folders has such a recipe.
      if (recipes.Has("finish")) PaintRecipe(canvas, recipes, "finish");
      for (int y = 0; y < sheet.tileHeight; y++)
        for (int x = 0; x < sheet.tileWidth; x++)
          image.At(column * sheet.tileWidth + x, row * sheet.tileHeight + y) = canvas.ColourAt(x, y);
    }
  }
  return image;
}

// When the disk is full only the file tells, not SDL.
void SavePng(const Image& image, const fs::path& file) {
  // The surface borrows the pixels instead of copying them, so the image must live until it is
  // freed. The format means bytes in the order red, green, blue, alpha on any machine, which
  // Colour has to match.
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Colour*>(image.pixels.data()), image.width, image.height, 32,
                                         image.width * int(sizeof(Colour)), SDL_PIXELFORMAT_RGBA32);
  std::FILE* output = std::fopen(file.c_str(), "wb");
  // SDL_FALSE leaves the file open when SDL frees its own stream, so that ferror and fclose can
  // still be asked.
  const bool isWritten =
      output && surface && IMG_SavePNG_RW(surface, SDL_RWFromFP(output, SDL_FALSE), 1) == 0 && !std::ferror(output);
  // Closing writes out what is still buffered and can fail by itself, so its result counts too. It
  // happens even if the writing failed, and the throw waits until file and surface are released.
  const bool isClosed = output && std::fclose(output) == 0;
  SDL_FreeSurface(surface);
  if (!isWritten || !isClosed) throw std::runtime_error("cannot write " + file.string());
}
