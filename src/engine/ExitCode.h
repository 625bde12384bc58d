// What the program answers when it ends, for whoever started it. Any thread.
//
//   ExitCode::Fail("The world was not saved.");
//   return ExitCode::Get();    // in main
#pragma once

#include <string>

namespace ExitCode {

// Logs why. The program goes on, but will end with an error.
void Fail(const std::string& why);
// The same, and ends it on the spot, as if it were killed: for when nothing in memory can be trusted.
[[noreturn]] void FailAtOnce(const std::string& why);

int Get();  // 0 or 1

}  // namespace ExitCode
