// The store's three small formats. They look like JSON and are not: each is read line by line.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/containers/IndexedDictionary.h"

namespace JsonUtils {

// The values of a key that is repeated are joined by "&".
using Block = std::map<std::string, std::string, std::less<>>;

// The price list: lines of "key: value", between lines that are exactly "{" and "}". Lines without a colon are skipped.
std::vector<Block> ParsePurchasesList(std::string_view text);

// The wallet: lines of "key: value". "key: {" opens a block until a line with "}"; the keys in it are named
// "inner_outer_key".
Block ParseSavedPurchases(std::string_view text);

// Each "[key:value]" of a text, as it is written. A key that is repeated is an ArgumentError.
IndexedDictionary<std::string, std::string> ParseAdditionalParams(std::string_view text);

// What stands between the outer double quotes; without any, the text less blanks and a last comma. Nothing for a blank
// text or a single quote.
std::optional<std::string_view> ClearString(std::string_view text);

// Empty and 0 for a key that is missing. What is no number is an ArgumentError.
std::string TextOf(const Block& block, std::string_view key);
int NumberOf(const Block& block, std::string_view key);

}  // namespace JsonUtils
