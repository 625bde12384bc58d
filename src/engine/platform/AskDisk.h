// A disk may fail once and then go on. What would be made anew after a failure, or called damaged, asks it again:
//
//   AskDisk([&] { values = Read(file); });
#pragma once

#include <functional>

// Does the work. After a DiskError it does it again, for half a second in all; then the error is thrown. A full disk is
// not asked again, and neither is one that has given what is damaged.
void AskDisk(const std::function<void()>& work);
