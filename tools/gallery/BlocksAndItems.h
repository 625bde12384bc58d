// What stands still: blocks in all their states, and items.
#pragma once

#include "Meadow.h"
#include "Sheet.h"

Sheet DrawCubes(Meadow& meadow);    // whole blocks on steps, with all that their metadata changes
Sheet DrawPlants(Meadow& meadow);   // a field in all its stages, with what grows beside it
Sheet DrawFences(Meadow& meadow);   // with open and shut gates, and signs turned all ways
Sheet DrawDoors(Meadow& meadow);    // and hatches and beds, each way and open and shut
Sheet DrawPillars(Meadow& meadow);  // what hangs on walls, on each side of a pillar
Sheet DrawFluids(Meadow& meadow);
Sheet DrawItems(Meadow& meadow);  // everything that can lie on the ground
Sheet DrawHands(Meadow& meadow);  // things held before the eye, and the bare hand
