#include "storage/old/TagQuery.h"

#include <charconv>

namespace OldFormat {
namespace {

const NbtValue* FindElement(const NbtList& list, const std::string& listName, const std::string& number) {
  int index = 0;
  const char* end = number.data() + number.size();
  const std::from_chars_result parsed = std::from_chars(number.data(), end, index);
  if (parsed.ec != std::errc() || parsed.ptr != end) {
    throw NbtQueryException("Attempt to query by name on a list tag that doesn't support names. (" + listName + ")");
  }
  return index >= 0 && index < std::ssize(list.Values()) ? &list.Values()[static_cast<size_t>(index)] : nullptr;
}

const NbtValue* Follow(const NbtValue* value, const std::string& name, TagQuery& query) {
  if (!value || query.TokensLeft() == 0) return value;
  if (const auto* compound = value->As<NbtCompound>()) return FindBelow(*compound, query);
  if (const auto* list = value->As<NbtList>()) return Follow(FindElement(*list, name, *query.Next()), "", query);
  throw NbtQueryException("Attempt through non list type tag: " + name);
}

}  // namespace

TagQuery::TagQuery(std::string_view query) {
  if (!query.empty()) SetQuery(query);
}

void TagQuery::SetQuery(std::string_view query) {
  if (query.empty()) throw ArgumentError("query", "You must provide a query.");
  if (query[0] != '/') throw ArgumentError("query", "The query must begin with a \"/\".");
  _tokens.clear();
  MoveFirst();
  for (size_t i = 0; i < query.size(); i++) {
    if (query[i] == '/') {
      _tokens.emplace_back();
    } else if (query[i] != '\\' || ++i < query.size()) {
      _tokens.back() += query[i];
    }
  }
}

const std::string* TagQuery::Next() {
  const std::string* next = Peek();
  if (next) _current++;
  return next;
}

const std::string* TagQuery::Peek() const {
  return TokensLeft() > 0 ? &_tokens[static_cast<size_t>(_current + 1)] : nullptr;
}

const std::string* TagQuery::Previous() {
  if (_current >= 0) _current--;
  return _current >= 0 ? &_tokens[static_cast<size_t>(_current)] : nullptr;
}

const NbtValue* FindBelow(const NbtCompound& compound, TagQuery& query) {
  const std::string* name = query.Next();
  return name ? Follow(compound.FindValue(*name), *name, query) : nullptr;
}

}  // namespace OldFormat
