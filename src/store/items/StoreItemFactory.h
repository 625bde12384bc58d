// Makes store items of the blocks of a price list, such as assets/purchases.txt:
//
//   {
//   id: gold_small_pack
//   type: RESOURCES
//   price: 20
//   purchased_amount: 10
//   consumable: 0
//   }
//
// A block may also have a `name` and a `description`. Beware: it is `consumable: 0` that makes an item consumable.
#pragma once

#include <memory>
#include <string_view>

#include "store/JsonUtils.h"
#include "store/items/StoreItem.h"

namespace StoreItemFactory {

// None for an unknown type or offer. A value that should be a number and is not is an ArgumentError.
std::unique_ptr<StoreItem> GetStoreItem(const JsonUtils::Block& block);
StoreItemType GetType(std::string_view text);
std::unique_ptr<StoreItem> CreateItemByType(StoreItemData data);

// What the coin store lists last.
const StoreItem& GetFreeCoinStoreItem();

}  // namespace StoreItemFactory
