// What journeys can do and ask in worlds; tests/journeys/README.md lists it.
#pragma once

// Once, before the journey begins.
void AddGameSteps();
