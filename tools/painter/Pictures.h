#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "Canvas.h"

// The named pictures of the interface: every recipe in the folder `interface`. Small ones are packed on one sheet,
// large ones get a file each. src/ui/Pictures.cpp reads the index.
struct PackedPictures {
  std::vector<std::pair<std::string, Image>> files;  // by the name of the PNG
  std::string index;
};

PackedPictures PaintPictures(const std::filesystem::path& recipes);
