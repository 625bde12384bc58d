// What a player may be called. The menu, the options and the store all ask for a name.
#pragma once

#include <string>

// The term that tells the player what is wrong with the name; none for a good one.
const char* FaultOfPlayerName(const std::string& name);
