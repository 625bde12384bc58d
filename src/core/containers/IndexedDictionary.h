// A few pairs in the order in which they came, found by going through them.
#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

#include "engine/Errors.h"

template <typename Key, typename Value>
class IndexedDictionary {
 public:
  using Pairs = std::vector<std::pair<Key, Value>>;

  // At the end and at the beginning. A key that is there already is an ArgumentError.
  void Add(Key key, Value value) { Insert(_pairs.end(), std::move(key), std::move(value)); }
  void AddFirst(Key key, Value value) { Insert(_pairs.begin(), std::move(key), std::move(value)); }

  bool ContainsKey(const Key& key) const { return Find(key) != _pairs.end(); }
  // A missing key is an IndexOutOfRangeError.
  const Value& operator[](const Key& key) const {
    auto pair = Find(key);
    if (pair == _pairs.end()) throw IndexOutOfRangeError("The key is missing");
    return pair->second;
  }

  const Pairs& All() const { return _pairs; }
  size_t Count() const { return _pairs.size(); }
  void Clear() { _pairs.clear(); }

 private:
  typename Pairs::const_iterator Find(const Key& key) const {
    return std::find_if(_pairs.begin(), _pairs.end(), [&](const auto& pair) { return pair.first == key; });
  }
  void Insert(typename Pairs::const_iterator place, Key key, Value value) {
    if (ContainsKey(key)) throw ArgumentError("key", "An element with the same key already exists");
    _pairs.emplace(place, std::move(key), std::move(value));
  }

  Pairs _pairs;
};
