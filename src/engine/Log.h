// The program's log: three channels that print and tell listeners. Any thread may write at any time, also before
// the engine starts and while static objects go. Writing never throws.
#pragma once

#include <string>
#include <string_view>

#include "engine/Event.h"

namespace Log {

enum class Kind { Info, Warning, Error };

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text, std::string_view trace = "");

// Kind, message and stack trace of each entry, on the thread that wrote it. What a listener writes to the log is
// printed but not told again.
extern Event<Kind, const std::string&, const std::string&>& Written;

}  // namespace Log
