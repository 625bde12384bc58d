/*
 * Splits chat lines at the separator and keeps the texts in a map from the bare name to a short
 * queue.
 */
#include "hud/chat/ChatHistory.h"

#include <map>

namespace ChatHistory {
namespace {

constexpr std::string_view kSeparator = "> ";
constexpr size_t kTextsKept = 10;
constexpr size_t kMostSenders = 1000;  // a player may take a new name for each line

std::map<std::string, std::deque<std::string>, std::less<>> history;

}  // namespace

std::optional<std::string> SenderOf(std::string_view line) {
  // The first separator counts; a later one belongs to the text.
  const size_t end = line.find(kSeparator);
  if (end == line.npos) return {};
  std::string name(line.substr(0, end));
  for (const std::string_view mark : {"[u]", "[/u]"}) {
    for (size_t place = 0; (place = name.find(mark, place)) != name.npos;) name.erase(place, mark.size());
  }
  return name;
}

void Add(std::string_view line) {
  const std::optional<std::string> sender = SenderOf(line);
  if (!sender) return;
  // What goes is the first name in sort order, not the one silent longest. A sender already known
  // pushes nobody out.
  if (history.size() >= kMostSenders && !history.contains(*sender)) history.erase(history.begin());
  std::deque<std::string>& texts = history[*sender];
  if (texts.size() >= kTextsKept) texts.pop_front();
  // Measured in the raw line, as the name returned above may be shorter by its marks.
  texts.emplace_back(line.substr(line.find(kSeparator) + kSeparator.size()));
}

const std::deque<std::string>* Get(std::string_view playerName) {
  const auto found = history.find(playerName);
  return found == history.end() ? nullptr : &found->second;
}

void Remove(std::string_view playerName) {
  // Before C++23 a map's erase takes no string_view in place of its key.
  history.erase(std::string(playerName));
}

void Clear() {
  history.clear();
}

}  // namespace ChatHistory
