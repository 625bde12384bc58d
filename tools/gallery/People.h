// Players' figures.
#pragma once

#include "Meadow.h"
#include "Sheet.h"

Sheet DrawPeople(Meadow& meadow);  // walking, digging, and in each armour with something in the hand
