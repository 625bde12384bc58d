// Pictures of all blocks and items as the game draws them:
//   gallery PACK cubes|plants|fences|doors|pillars|fluids|items|hands FILE.png
// PACK is the number of a texture pack, 0 to 3.
#include <cstdio>
#include <exception>
#include <fstream>
#include <string>
#include <vector>

#include "Rooms.h"
#include "core/OptionsStorage.h"
#include "engine/Engine.h"
#include "engine/drawing/Texture.h"

static void Draw(const std::vector<std::string>& arguments) {
  Engine::Start({.output = Graphics::Output::Memory, .isSimulated = true});
  OptionsStorage::TexturePack.Hold(std::stoi(arguments[0]));
  std::vector<std::byte> png = DrawRoom(arguments[1])->ToPng();
  std::ofstream file(arguments[2], std::ios::binary);
  file.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
  if (!file) throw std::runtime_error("cannot write " + arguments[2]);
  Engine::Stop();
}

int main(int argc, char** argv) {
  if (argc != 4) {
    std::fprintf(stderr, "gallery PACK cubes|plants|fences|doors|pillars|fluids|items|hands FILE.png\n");
    return 2;
  }
  try {
    Draw({argv + 1, argv + argc});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
