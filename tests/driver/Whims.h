// What can come to the mind of somebody who plays at random, as steps of journeys. A new whim is one more row in a
// table of Whims.cpp.
#pragma once

#include <string>
#include <vector>

#include "core/maths/Randomizer.h"

namespace Whims {

enum class Kind { InAWorld, AroundAWorld, InARoom, Anywhere, Errand };

// The steps of one whim. Not all of them need be possible when their turn comes.
std::vector<std::string> Draw(Kind kind, Randomizer& random);
// What follows "open": "creative flat world Garden".
std::string DrawWorld(Randomizer& random);

}  // namespace Whims
