#pragma once

#include <exception>
#include <string>

// What the player reads when a save has failed: that the world was not saved, and what to do about it where that is
// known. Paths and the system's words are for the log.
std::string SaveFailureText(const std::exception& error);

// The second half: the term of what to do about the disk; none where that is not known.
const char* DiskAdvice(const std::exception& error);
