// What moves: entities that live on the meadow for a while.
#pragma once

#include "Meadow.h"
#include "Sheet.h"

void LetPass(float seconds);

Sheet DrawDrops(Meadow& meadow);  // all items, as they come to lie
Sheet DrawTnt(Meadow& meadow);    // a row of TNT, from the match to the crater
