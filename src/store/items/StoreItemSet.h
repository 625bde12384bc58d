// The price list: the server's, else the one that was downloaded last, else the built-in one. It is read once in a run.
#pragma once

#include <bitset>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/Routine.h"
#include "store/items/StoreItem.h"

class StoreItemSet {
 public:
  // Ends within 5 seconds, with or without items. An answer that is no price list counts as a failure.
  Routine DownloadMarket();
  // False, and nothing changes, when the text is faulty or has no item. Of two with one id the first counts.
  bool ParseItems(std::string_view text);
  bool Initialized() const { return !_items.empty(); }

  const std::vector<std::unique_ptr<StoreItem>>& AllItems() const { return _items; }  // in the order of the list
  StoreItem* GetItem(std::string_view id) const;                                      // or none
  StoreItem* GetCoinsItem(std::string_view inAppId) const;                            // or none
  bool IsAvailable(StoreItemType type) const { return _types[static_cast<size_t>(type)]; }

  // Gives the larger coin packs their bonus.
  void CalcucalteCoinsDiscount();

 private:
  void InitDefaultItems();
  void Add(std::unique_ptr<StoreItem> item);
  void CalculateResourceDiscount(uint8_t resource);

  std::vector<std::unique_ptr<StoreItem>> _items;
  std::unordered_map<std::string_view, StoreItem*> _byId;
  std::bitset<static_cast<size_t>(StoreItemType::None) + 1> _types;
};
