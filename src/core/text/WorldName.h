// What a world may be called: the name becomes a folder's.
#pragma once

#include <string_view>

// The term that tells the player what is wrong with the name; none for a good one.
const char* FaultOfWorldName(std::string_view name);
