// Paints every picture of the game from the recipes in assets/paint:
//   painter RECIPES OUTPUT
// Tests them:
//   painter --check RECIPES
// For whoever changes a recipe, one sheet enlarged, some of its tiles alone or as walls, a land built of its blocks, or
// the people who wear its skins:
//   painter --look RECIPES SHEET FILE.png [TILE... | wall TILE... | land | people]

#include <cstdio>
#include <fstream>
#include <future>

#include "Check.h"
#include "Look.h"
#include "Pictures.h"
#include "Scenery.h"

namespace fs = std::filesystem;

static void PaintEverything(const fs::path& recipes, const fs::path& output) {
  std::vector<std::pair<std::string, std::future<Image>>> pictures;
  const std::vector<Sheet> sheets = AllSheets(recipes);
  pictures.reserve(sheets.size());
  for (const Sheet& sheet : sheets)
    pictures.emplace_back(sheet.name, std::async(std::launch::async, [&] { return PaintSheet(recipes, sheet); }));

  // The pictures around the game show its blocks.
  const Sheet& classic = sheets.front();
  const Image blocks = PaintSheet(recipes, classic);
  const Places places = ReadPlaces(recipes, classic);
  for (const Postcard& postcard : allPostcards)
    pictures.emplace_back(postcard.name, std::async(std::launch::async, postcard.paint, blocks, places));

  fs::create_directories(output);
  const PackedPictures named = PaintPictures(recipes);
  for (const auto& [name, image] : named.files) SavePng(image, output / (name + ".png"));
  if (!(std::ofstream(output / "pictures.txt") << named.index << std::flush))
    throw std::runtime_error("cannot write pictures.txt");
  for (auto& [name, picture] : pictures) SavePng(picture.get(), output / (name + ".png"));
}

static void Look(const fs::path& recipes, const std::string& name, const fs::path& file,
                 const std::vector<std::string>& tiles) {
  if (name == "pictures") return SavePng(EnlargedSheet(PaintPictures(recipes).files.back().second, 3), file);
  for (const Sheet& sheet : AllSheets(recipes)) {
    if (sheet.name != name) continue;
    const Image image = PaintSheet(recipes, sheet);
    const Places places = ReadPlaces(recipes, sheet);
    if (tiles.empty()) {
      SavePng(EnlargedSheet(image, 3), file);
    } else if (tiles[0] == "land") {
      SavePng(PackSample(image, places), file);
    } else if (tiles[0] == "people") {
      SavePng(Figures(image, 3), file);
    } else if (tiles[0] == "wall") {
      SavePng(Tiles(image, sheet, places, {tiles.begin() + 1, tiles.end()}, 3, 3), file);
    } else {
      SavePng(Tiles(image, sheet, places, tiles, 1, 8), file);
    }
    return;
  }
  throw std::runtime_error("there is no sheet \"" + name + "\"");
}

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  try {
    if (arguments.size() >= 4 && arguments[0] == "--look") {
      Look(arguments[1], arguments[2], arguments[3], {arguments.begin() + 4, arguments.end()});
    } else if (arguments.size() == 2 && arguments[0] == "--check") {
      const std::vector<std::string> faults = CheckPictures(arguments[1]);
      for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
      return faults.empty() ? 0 : 1;
    } else if (arguments.size() == 2) {
      PaintEverything(arguments[0], arguments[1]);
    } else {
      std::fprintf(stderr,
                   "painter RECIPES OUTPUT\npainter --check RECIPES\npainter --look RECIPES SHEET FILE.png [TILE... | "
                   "wall TILE... | land | people]\n");
      return 2;
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
