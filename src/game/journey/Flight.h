// Long flights over the endless land of an open world, for journeys: no hole may be seen in it. See
// tests/journeys/README.md.
#pragma once

// Adds the step and what it finds out, once.
void AddFlight();
