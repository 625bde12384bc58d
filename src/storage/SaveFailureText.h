#pragma once

#include <exception>
#include <string>

// What the player reads when a save has failed: that the world was not saved, and what to do about it where that is
// known. Paths and the system's words are for the log.
std::string SaveFailureText(const std::exception& error);
