// The table of items: one Item for each id that a stack may hold, blocks among them.
//
//   if (const Item* item = ItemSet::Find(stack.ItemId())) show(item->Name());
//
// It is made when it is first needed and never changes. Signs are no items in rooms.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

class Item;

namespace ItemSet {

// None for ids without an item, and for numbers that are no id.
const Item* Find(int id);
// By the key of its text. None, with a warning in the log, when there is no such item.
const Item* Find(std::string_view name);
// The item of an id that is known to have one.
const Item& Get(uint8_t id);

// All items by rising id.
std::vector<const Item*> All();

}  // namespace ItemSet
