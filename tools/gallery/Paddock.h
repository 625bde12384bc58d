// What moves: entities that live on the meadow for a while.
#pragma once

#include <string>

#include "Meadow.h"
#include "Sheet.h"

// A kind of entity, by its id; one that there is not throws.
Sheet DrawSkins(Meadow& meadow, const std::string& id);                          // each from all sides
Sheet DrawClip(Meadow& meadow, const std::string& id, const std::string& clip);  // from its beginning to its end

Sheet DrawDrops(Meadow& meadow);  // all items, as they come to lie
Sheet DrawTnt(Meadow& meadow);    // a row of charges, from the match to the crater
