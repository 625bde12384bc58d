// Work that is wanted at once, such as the land round a player who has just arrived:
//
//   OnAllCores(sections.size(), [&](size_t i) { built[i] = Build(sections[i]); });
#pragma once

#include <cstddef>
#include <functional>

// Calls the function once for each number below `count`, on as many threads as there are cores, and returns when all
// calls have ended. An exception ends its call only, and is reported. In simulated time the calls come one
// after another.
void OnAllCores(size_t count, const std::function<void(size_t)>& work);
