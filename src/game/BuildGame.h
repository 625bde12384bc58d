// The scene of a world that is played: the Game, and all that stands round it. Each part knows only those made before
// it.
#pragma once

void BuildGame();
