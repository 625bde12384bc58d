// Pictures of generated land, to judge it by:
//   mapview above  SEED FILE.png [X Z [CHUNKS]]      from above, so many chunks to each side
//   mapview biomes SEED FILE.png [X Z [CHUNKS]]
//   mapview cut    SEED FILE.png [X Z [CHUNKS]]      through the rock, along x
//   mapview ground SEED FILE.png [X Z [YAW [LIFT]]]  as the player sees it, or from some blocks higher

#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "Views.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Folders.h"

static Picture Draw(const std::string& view, int seed, const std::vector<int>& numbers) {
  const auto number = [&](size_t index, int otherwise) { return index < numbers.size() ? numbers[index] : otherwise; };
  const Vector2i column(number(0, 0), number(1, 0));
  if (view == "above") return FromAbove(Land(seed, column, number(2, 24)));
  if (view == "biomes") return Biomes(Land(seed, column, number(2, 24)));
  if (view == "cut") return Cut(Land(seed, column, number(2, 10)), column.Z);
  if (view == "ground") {
    return FromGround(Land(seed, column, 14), column, static_cast<float>(number(2, 0)),
                      static_cast<float>(number(3, 0)));
  }
  throw std::runtime_error("there is no view \"" + view + "\"");
}

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  if (arguments.size() < 3) {
    std::fprintf(stderr, "mapview above|biomes|cut|ground SEED FILE.png [X Z [CHUNKS | YAW [LIFT]]]\n");
    return 2;
  }
  try {
    std::vector<int> numbers;
    for (size_t i = 3; i < arguments.size(); i++) numbers.push_back(std::stoi(arguments[i]));
    Picture picture = Draw(arguments[0], std::stoi(arguments[1]), numbers);
    Folders::ReplaceFile(arguments[2], Texture(picture.width, picture.height, std::move(picture.pixels)).ToPng());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
