// Pictures of generated land, to judge it by:
//   mapview above  SEED FILE.png [X Z [CHUNKS]]      from above, so many chunks to each side
//   mapview biomes SEED FILE.png [X Z [CHUNKS]]
//   mapview cut    SEED FILE.png [X Z [CHUNKS]]      through the rock, along x
//   mapview ground SEED FILE.png [X Z [YAW [LIFT]]]  as the player sees it, or from some blocks higher

#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "Views.h"

static void Draw(const std::string& view, int seed, const std::string& file, const std::vector<int>& numbers) {
  const auto number = [&](size_t index, int otherwise) { return index < numbers.size() ? numbers[index] : otherwise; };
  const Vector2i column(number(0, 0), number(1, 0));
  if (view == "above") {
    FromAbove(Land(seed, column, number(2, 24))).Save(file);
  } else if (view == "biomes") {
    Biomes(Land(seed, column, number(2, 24))).Save(file);
  } else if (view == "cut") {
    Cut(Land(seed, column, number(2, 10)), column.Z).Save(file);
  } else if (view == "ground") {
    FromGround(Land(seed, column, 14), column, static_cast<float>(number(2, 0)), static_cast<float>(number(3, 0)))
        .Save(file);
  } else {
    throw std::runtime_error("there is no view \"" + view + "\"");
  }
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
    Draw(arguments[0], std::stoi(arguments[1]), arguments[2], numbers);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
