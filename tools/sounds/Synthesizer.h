// Plays a recipe into samples.
#pragma once

#include <vector>

#include "Recipes.h"

constexpr int kFrequency = 44100;

// The samples of one variant, from -1 to 1, at kFrequency; nothing in them is above a quarter of that. The same variant
// is the same at each call.
std::vector<float> Play(const Sound& sound, int variant);
