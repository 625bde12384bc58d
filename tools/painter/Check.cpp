/*
 * Paints each listed sheet twice: the two pictures must agree in every pixel, and the first is
 * then measured tile by tile. CheckPictures takes the names from the sheet's places and hands each
 * tile to FaultOf, which counts texels by alpha and answers with a phrase, empty if the tile
 * passes. The rules differ by sheet: blocks are held to holes and half clear texels, items to half
 * clear texels and visibility, other sheets only to not being empty.
 */
#include "Check.h"

#include <algorithm>
#include <set>

#include "Sheets.h"

namespace {

// clang-format off
const std::set<std::string> tilesWithHoles = {
    "flower", "tall-grass", "torch", "ladder", "glass", "ice", "cactus-top", "cactus-side", "cactus-bottom",
    "wood-door-upper", "wood-door-lower", "iron-door-upper", "iron-door-lower", "cell-door-upper", "cell-door-lower",
    "wood-trapdoor", "iron-trapdoor",
    "wheat-0", "wheat-1", "wheat-2", "wheat-3", "wheat-4", "wheat-5", "wheat-6", "wheat-7",
    "roots-0", "roots-1", "roots-2", "carrots", "potatoes",
    "bed-top-foot", "bed-top-head", "bed-foot", "bed-side-foot", "bed-side-head", "bed-head",
};
// clang-format on

std::string FaultOf(const Sheet& sheet, const Image& image, Tile tile, const std::string& name) {
  int full = 0, half = 0;
  for (int y = 0; y < sheet.tileHeight; y++) {
    for (int x = 0; x < sheet.tileWidth; x++) {
      const int alpha = image.At(tile.column * sheet.tileWidth + x, tile.row * sheet.tileHeight + y).alpha;
      full += alpha == 255;
      half += alpha != 0 && alpha != 255;
    }
  }
  const int all = sheet.tileWidth * sheet.tileHeight;
  const bool isBlock = sheet.places == "blocks/places.txt", isItem = sheet.places == "items/places.txt";
  if (full + half == 0) return "is empty";
  // Half clear texels pass only in a solid block, where they count as painted in the test for
  // holes; a tile that may have holes must keep each texel either full or clear.
  const bool mayBeShaded = isBlock && !tilesWithHoles.count(name);  // see "shade" in Brush.cpp
  if ((isBlock || isItem) && half && !mayBeShaded) return "has half clear texels";
  if (isBlock && full + half < all && !tilesWithHoles.count(name)) return "has holes";
  // Of a 16 by 16 item 256 / 12 gives 21, so 20 full texels are too few and 21 will do.
  if (isItem && full < all / 12) return "is hard to see";
  return "";
}

}  // namespace

std::vector<std::string> CheckPictures(const std::filesystem::path& recipes) {
  std::vector<std::string> faults;
  for (const Sheet& sheet : AllSheets(recipes)) {
    const Image image = PaintSheet(recipes, sheet);
    const Image again = PaintSheet(recipes, sheet);
    const auto isSame = [](Colour a, Colour b) {
      return a.red == b.red && a.green == b.green && a.blue == b.blue && a.alpha == b.alpha;
    };
    if (!std::equal(image.pixels.begin(), image.pixels.end(), again.pixels.begin(), isSame))
      faults.push_back(sheet.name + " comes out differently each time");

    const Places places = ReadPlaces(recipes, sheet);
    for (const auto& row : places) {
      for (const std::string& name : row) {
        if (name == "-") continue;
        const std::string fault = FaultOf(sheet, image, FindTile(places, name), name);
        if (!fault.empty())
          faults.push_back(std::string(sheet.name).append(": ").append(name).append(" ").append(fault));
      }
    }
  }
  return faults;
}
