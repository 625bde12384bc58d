// A flight over a new world, to look at it: W, A, S, D and dragging, Space rises, left Shift sinks. Journeys fly by
// themselves, see tests/journeys/README.md.
#pragma once

void BuildFlight();
