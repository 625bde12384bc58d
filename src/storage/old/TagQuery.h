// Finds tags by their path.
//
//   const Bytes* blocks = Query<Bytes>(root, "//Level/Blocks");
//   if (Contains<std::string>(root, "//Level/Entities/0/id")) ...
//
// Each slash begins a name. The first is that of the compound that is asked, which is empty. Elements of lists go by
// their number. A backslash takes the next character as it is, so that a name can hold a slash.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "core/Nbt.h"
#include "engine/Errors.h"

namespace OldFormat {

// A path asks a list for a name, or leads on through a tag that holds no others.
class NbtQueryException : public Error {
  using Error::Error;
};

// The names of a path, and how far they have been walked.
class TagQuery {
 public:
  TagQuery() = default;
  explicit TagQuery(std::string_view query);
  // An empty path, and one that does not begin with a slash, are an ArgumentError.
  void SetQuery(std::string_view query);

  int Count() const { return static_cast<int>(_tokens.size()); }
  int TokensLeft() const { return Count() - _current - 1; }

  // To before the first name.
  void MoveFirst() { _current = -1; }
  // None at either end.
  const std::string* Next();
  const std::string* Peek() const;
  const std::string* Previous();

 private:
  std::vector<std::string> _tokens;
  int _current = -1;
};

// The tag that the names left in the query lead to from inside the compound, or none.
const NbtValue* FindBelow(const NbtCompound& compound, TagQuery& query);

// None when there is no such tag; one of another type is a WrongTypeError.
template <typename T>
const T* Query(const NbtCompound& root, std::string_view path);
// The same, but a missing one is an IoError.
template <typename T>
const T& Require(const NbtCompound& root, std::string_view path);
// Never throws.
template <typename T>
bool Contains(const NbtCompound& root, std::string_view path);

// ---- Implementation ----

template <typename T>
const T* Query(const NbtCompound& root, std::string_view path) {
  TagQuery query;
  query.SetQuery(path);
  if (!query.Next()->empty()) return nullptr;
  if (query.TokensLeft() > 0) {
    const NbtValue* value = FindBelow(root, query);
    if (!value) return nullptr;
    if (const T* content = value->As<T>()) return content;
  } else if constexpr (std::is_same_v<T, NbtCompound>) {
    return &root;
  }
  throw WrongTypeError("The tag has another type: " + std::string(path));
}

template <typename T>
const T& Require(const NbtCompound& root, std::string_view path) {
  if (const T* content = Query<T>(root, path)) return *content;
  throw IoError("The record has no " + std::string(path));
}

template <typename T>
bool Contains(const NbtCompound& root, std::string_view path) {
  try {
    return Query<T>(root, path) != nullptr;
  } catch (const Error&) {
    return false;
  }
}

}  // namespace OldFormat
