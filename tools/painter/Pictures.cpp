/*
 * Turns the recipes of a folder and its subfolder into images and an index that tells where each
 * one lies. Every recipe is painted on a canvas of its own and copied to an image; large images
 * become files at once, small ones wait until all are painted and then share a sheet. Index lines
 * for the small ones can be written only after packing.
 */
#include "Pictures.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "Brush.h"

namespace {

// A picture goes on the sheet only if neither side is over 128, so it always fits the width of a
// shelf.
constexpr int kSheetWidth = 512, kLargestOnSheet = 128;

struct Picture {
  std::string name;
  Image image;
  int border = 0, left = 0, top = 0;
};

Picture Paint(const Recipes& recipes, const std::string& name) {
  int width = 0, height = 0;
  const std::string size = recipes.OptionOf(name, "size", "32x32");
  if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1)
    throw RecipeError(name + ": a size looks like size=96x48");
  Canvas canvas(width, height);
  PaintRecipe(canvas, recipes, name);
  Picture picture{name, Image(width, height), std::stoi(recipes.OptionOf(name, "border", "0"))};
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) picture.image.At(x, y) = canvas.ColourAt(x, y);
  return picture;
}

// In shelves, the highest first.
Image Pack(std::vector<Picture>& pictures) {
  std::stable_sort(pictures.begin(), pictures.end(),
                   [](const Picture& a, const Picture& b) { return a.image.height > b.image.height; });
  // Starting at the full width makes the first picture open a shelf.
  int left = kSheetWidth, top = 0, bottom = 0;
  for (Picture& picture : pictures) {
    if (left + picture.image.width > kSheetWidth) {
      left = 0;
      // The first picture on a shelf is its highest, so it alone decides where the next begins:
      // shelves 40 and 32 high start at 0 and 40, and bottom ends at 72.
      top = std::exchange(bottom, bottom + picture.image.height);
    }
    picture.left = std::exchange(left, left + picture.image.width);
    picture.top = top;
  }
  Image sheet(kSheetWidth, bottom);
  for (const Picture& picture : pictures)
    for (int y = 0; y < picture.image.height; y++)
      for (int x = 0; x < picture.image.width; x++)
        sheet.At(picture.left + x, picture.top + y) = picture.image.At(x, y);
  return sheet;
}

}  // namespace

PackedPictures PaintPictures(const std::filesystem::path& folder) {
  Recipes recipes;
  recipes.Read(folder);
  recipes.Read(folder / "interface");
  if (!recipes.Repeated().empty()) throw RecipeError(recipes.Repeated().front() + ": another picture has this name");

  PackedPictures packed;
  std::ostringstream index;
  // The index counts upwards from the lower edge: top 40 and height 32 in a file 200 high give
  // 128.
  const auto list = [&](const Picture& picture, const std::string& file, int fileHeight) {
    index << picture.name << ' ' << file << ' ' << picture.left << ' '
          << fileHeight - picture.top - picture.image.height << ' ' << picture.image.width << ' '
          << picture.image.height << ' ' << picture.border << '\n';
  };
  std::vector<Picture> small;
  for (const std::string& name : recipes.Names()) {
    Picture picture = Paint(recipes, name);
    if (std::max(picture.image.width, picture.image.height) <= kLargestOnSheet) {
      small.push_back(std::move(picture));
      continue;
    }
    std::string file = "picture_" + name;
    std::replace(file.begin(), file.end(), '/', '_');
    // This reads the size of the image, so it must come before the move.
    list(picture, file, picture.image.height);
    packed.files.emplace_back(file, std::move(picture.image));
  }
  // Pack also sorts the vector, so these index lines run from the highest picture to the lowest.
  const Image sheet = Pack(small);
  for (const Picture& picture : small) list(picture, "pictures", sheet.height);
  packed.files.emplace_back("pictures", sheet);
  packed.index = index.str();
  return packed;
}
