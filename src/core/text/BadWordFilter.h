// Finds the words that have no place in a name or in the chat. Game and server ask the same list, from any thread.
#pragma once

#include <string_view>

namespace BadWordFilter {

// Whole words count, whatever their case and with colour marks such as [ff0000] taken out: "Classic" passes. A word
// ends where no letter follows, and in a name like "BigWord" also before a capital.
bool Contains(std::string_view text);

}  // namespace BadWordFilter
