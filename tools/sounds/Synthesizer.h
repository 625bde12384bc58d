// Plays a recipe into samples.
#pragma once

#include <vector>

#include "Recipes.h"

constexpr int kFileFrequency = 22050;

// The samples of one variant, from -1 to 1, at kFileFrequency. The same variant is the same at each call.
std::vector<float> Play(const Sound& sound, int variant);
