#pragma once

#include "engine/Maths.h"

// What torches, lamps and lava make of white things. At night the shader gives it to all that is brighter than the sky
// could make it. By day nothing is, so there the faces of the land bring it along.
inline constexpr Color kTorchlight{255, 226, 180};
