// The bodies of creatures by themselves, without their logic. They are named as in assets/models, in any case.
#pragma once

#include <string>
#include <vector>

#include "Meadow.h"
#include "Sheet.h"

Sheet DrawCreatures(Meadow& meadow);  // all bodies in one picture, the small ones in front

// Each of these bodies from three sides, and its other skins.
Sheet DrawBodies(Meadow& meadow, const std::vector<std::string>& names);
// A row for each clip of each body, from its beginning to its end; "all" is all that it has.
Sheet DrawClips(Meadow& meadow, const std::vector<std::string>& names, const std::string& clip);
