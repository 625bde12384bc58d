#pragma once

#include <filesystem>
#include <string>
#include <vector>

// What the game relies on and eyes may miss: every place is painted, only the tiles that are drawn with holes have
// some, blocks and items know no half clear texels. Answers with one line for each fault.
std::vector<std::string> CheckPictures(const std::filesystem::path& recipes);
