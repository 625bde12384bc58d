// The last ten texts of each sender in the room, for the players list. Main thread only.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace ChatHistory {

// Of a line "name> text", without the marks that underline the name; none for other lines.
std::optional<std::string> SenderOf(std::string_view line);

void Add(std::string_view line);  // one without a sender is ignored
// The oldest first; none when there are none. Holds until the next change.
const std::deque<std::string>* Get(std::string_view playerName);
void Remove(std::string_view playerName);
void Clear();

}  // namespace ChatHistory
