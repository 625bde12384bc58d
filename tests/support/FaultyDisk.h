// Lets the disk fail, the program die or the device lose its power at a chosen change of a file. It stands between this
// test program and the system; nothing in the game knows of it. Changes are counted over all threads. So can a call
// that only looks at the disk.
//
//   FaultyDisk::Expect(7, FaultyDisk::Fault::Full);   // the 7th change from now on, and all after it, fail
//   ...
//   FaultyDisk::Expect(0, FaultyDisk::Fault::None);
#pragma once

#include <functional>

namespace FaultyDisk {

enum class Fault {
  None,
  Full,       // nothing can be written
  Protected,  // files can be opened for reading only
  Death,      // the program is killed in the middle of the change
  PowerLoss,  // so is the device: of what was not synced, any part may be on the disk. For files written at places
  Blind,      // counts looks in place of changes: asking for a file, listing, opening to read, reading. Only one fails
};
// The seed tells losses of power apart that leave different parts.
void Expect(int change, Fault fault, int seed = 0);
// Whether there was that look.
bool WasBlind();

// Does the work in a process of its own, which dies at that change. Answers whether it came to its end before.
bool Survives(int change, const std::function<void()>& work);
// Waits for such a process. One that ended in any other way, as by an exception or a sanitizer, fails the test.
bool HasSurvived(int process);

}  // namespace FaultyDisk
