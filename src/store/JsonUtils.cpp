#include "store/JsonUtils.h"

#include <algorithm>

#include "core/text/Numbers.h"
#include "core/text/StringUtils.h"

namespace JsonUtils {
namespace {

struct Pair {
  std::string_view key, value;
};

std::vector<std::string_view> LinesOf(std::string_view text) {
  std::vector<std::string_view> lines;
  while (!text.empty()) {
    const size_t end = std::min(text.find_first_of("\r\n"), text.size());
    if (end > 0) lines.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return lines;
}

std::optional<Pair> Split(std::string_view line) {
  const size_t colon = line.find(':');
  if (colon == line.npos || colon == 0 || colon + 1 == line.size()) return std::nullopt;
  return Pair{line.substr(0, colon), line.substr(colon + 1)};
}

std::optional<Pair> Cleared(std::optional<Pair> pair) {
  if (!pair) return std::nullopt;
  const auto key = ClearString(pair->key), value = ClearString(pair->value);
  return key && value ? std::optional(Pair{*key, *value}) : std::nullopt;
}

void Put(Block& block, std::string key, std::string_view value) {
  const auto [entry, isNew] = block.try_emplace(std::move(key), value);
  if (!isNew) entry->second.append("&").append(value);
}

}  // namespace

std::vector<Block> ParsePurchasesList(std::string_view text) {
  std::vector<Block> blocks(1);
  bool isClosed = false;  // the last one; it takes pairs until the next one opens
  for (std::string_view line : LinesOf(text)) {
    if (line == "{") {
      if (isClosed && !blocks.back().empty()) blocks.emplace_back();
      blocks.back().clear();
      isClosed = false;
    } else if (line == "}") {
      isClosed = true;
    } else if (const auto pair = Cleared(Split(line))) {
      Put(blocks.back(), std::string(pair->key), pair->value);
    }
  }
  if (!isClosed) blocks.pop_back();
  return blocks;
}

Block ParseSavedPurchases(std::string_view text) {
  Block values;
  std::vector<std::string_view> open;
  for (std::string_view line : LinesOf(text)) {
    if (!Split(line) && line.find('}') != line.npos && !open.empty()) open.pop_back();
    const auto pair = Cleared(Split(line));
    if (!pair) continue;
    if (pair->value == "{") {
      open.push_back(pair->key);
      continue;
    }
    std::string key;
    for (auto name = open.rbegin(); name != open.rend(); ++name) key.append(*name).append("_");
    Put(values, key.append(pair->key), pair->value);
  }
  return values;
}

IndexedDictionary<std::string, std::string> ParseAdditionalParams(std::string_view text) {
  IndexedDictionary<std::string, std::string> parameters;
  size_t start = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '[') start = i;
    if (text[i] != ']' || i == start) continue;
    if (const auto pair = Split(text.substr(start + 1, i - start - 1))) {
      parameters.Add(std::string(pair->key), std::string(pair->value));
    }
  }
  return parameters;
}

std::optional<std::string_view> ClearString(std::string_view text) {
  text = StringUtils::Trim(text);
  const size_t first = text.find('"'), last = text.rfind('"');
  if (text.empty() || (first != text.npos && first == last)) return std::nullopt;
  if (first != text.npos) return text.substr(first + 1, last - first - 1);
  if (text.ends_with(',')) text.remove_suffix(1);
  return text;
}

std::string TextOf(const Block& block, std::string_view key) {
  const auto entry = block.find(key);
  return entry == block.end() ? "" : entry->second;
}

int NumberOf(const Block& block, std::string_view key) {
  return block.contains(key) ? ParseInt(TextOf(block, key)) : 0;
}

}  // namespace JsonUtils
