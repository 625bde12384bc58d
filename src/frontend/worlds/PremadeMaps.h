// The creative worlds that ship with the game.
#pragma once

#include "storage/SavedGame.h"

namespace PremadeMaps {

constexpr int Count = 9;  // numbered from 1

// Makes a new world a copy of one. Throws an IoError, and then leaves no half world behind.
void CopyTo(SavedGame& game, int map);

}  // namespace PremadeMaps
