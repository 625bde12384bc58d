// What the game has confirmed to the player, in a file of the data folder that outlasts a kill. Each thing that he has
// is in one state, or in one of several while it is being changed.
//
//   Promises::Allow("Ash", "none");          // from now on it may be so, too
//   Journey::Do("press DialogWnd/Ok");
//   Promises::Confirm("Ash", "none");        // the player has seen it: from now on it must be so
//
//   for (const std::string& thing : Promises::Things()) Promises::Confirm(thing, LookAt(thing));    // in the next run
#pragma once

#include <set>
#include <string>
#include <vector>

namespace Promises {

void Allow(const std::string& thing, const std::string& state);
// Throws unless the state is allowed, or nothing was ever promised of the thing.
void Confirm(const std::string& thing, const std::string& state);

std::vector<std::string> Things();
std::set<std::string> StatesOf(const std::string& thing);  // those that are allowed

}  // namespace Promises
