// A short list that several threads read and change. Readers walk an unchanging copy, which costs a change one copy and
// a reader none:
//
//   for (Entity* entity : chunk.Entities()) ...        // whatever happens to the list meanwhile
#pragma once

#include <algorithm>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

template <typename Item>
class SharedList {
 public:
  // The items of one moment, held for as long as it lives.
  class Items {
   public:
    explicit Items(std::shared_ptr<const std::vector<Item>> items) : _items(std::move(items)) {}
    const std::vector<Item>* operator->() const { return _items.get(); }
    auto begin() const { return _items->begin(); }
    auto end() const { return _items->end(); }

   private:
    std::shared_ptr<const std::vector<Item>> _items;
  };

  // Never none.
  Items Get() const {
    std::lock_guard lock(_mutex);
    return Items(_items);
  }

  void Add(Item item) {
    Change([&](std::vector<Item>& items) { items.push_back(std::move(item)); });
  }

  // Removes the first item that the condition holds for. False when there is none.
  template <typename Condition>
  bool RemoveFirst(Condition condition) {
    std::lock_guard lock(_mutex);
    auto found = std::find_if(_items->begin(), _items->end(), condition);
    if (found == _items->end()) return false;
    auto items = std::make_shared<std::vector<Item>>(*_items);
    items->erase(items->begin() + (found - _items->begin()));
    _items = std::move(items);
    return true;
  }

  // Several changes as one.
  template <typename Action>
  void Change(Action action) {
    std::lock_guard lock(_mutex);
    auto items = std::make_shared<std::vector<Item>>(*_items);
    action(*items);
    _items = std::move(items);
  }

 private:
  static std::shared_ptr<const std::vector<Item>> None() {
    static const auto none = std::make_shared<const std::vector<Item>>();
    return none;
  }

  mutable std::mutex _mutex;
  std::shared_ptr<const std::vector<Item>> _items = None();
};
