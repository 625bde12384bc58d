// Kills this program where it hurts: just before a chosen change of the disk, on whichever thread makes it. Unlike a
// kill after some time, it lands in the same operation on a fast and on a slow machine.
//
//   die at disk change 3 of deleting              // in a journey; without "of", all changes from now on count
//
//   SuddenDeath::During("deleting", [] { Journey::Do("press DialogWnd/Ok"); });
//
// The end of an operation counts as a change too: then the player has been told, and nothing more reaches the disk.
// The log says "Begun: deleting", and then "Ended: deleting" or "Killed before rename".
#pragma once

#include <atomic>
#include <functional>
#include <string>

namespace SuddenDeath {

// Region files cannot be written: the journal of a save has taken the last room.
inline std::atomic<bool> IsDiskFull = false;

// One at a time.
void During(const std::string& operation, const std::function<void()>& work);

}  // namespace SuddenDeath
