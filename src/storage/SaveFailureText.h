#pragma once

#include <exception>
#include <string>

// The term that says what the player can do about a failure of the disk; none where that is not known.
const char* RemedyOf(const std::exception& error);

// What the player reads when a save has failed: that the world was not saved, and what to do about it where that is
// known. Paths and the system's words are for the log.
std::string SaveFailureText(const std::exception& error);
