// Numbers in documents, read alike in every language. Blanks around one and a leading "+" don't matter; anything else
// that is not the number, and a number that does not fit, is an ArgumentError.
#pragma once

#include <optional>
#include <string_view>

int ParseInt(std::string_view text);
float ParseFloat(std::string_view text);  // with a point; always finite

// Nothing in place of the error.
std::optional<int> TryParseInt(std::string_view text);
