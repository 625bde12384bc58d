// The scene of a world that is played: the Game, and all that stands round it.
#pragma once

void BuildGame();
