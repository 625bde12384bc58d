// A pack of gold, diamonds or saddles: the first of these three words that its id contains.
#pragma once

#include <cstdint>
#include <string>

#include "store/items/StoreItem.h"

class ResourcesStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
  std::string Description() const override;

  // The id of the item that the player gets; 0 for none.
  uint8_t GetResourceType() const;

  bool HandOver(Account& account) const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};
