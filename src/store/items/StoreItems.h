// The kinds of things that are bought.
#pragma once

#include <cstdint>

#include "store/items/StoreItem.h"

// Coins for money.
class CoinsStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

// Its id is the skin's.
class SkinStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

// All skins of the pack with its id.
class SkinPackStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
  std::string Description() const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

// Gold, diamonds or saddles, whichever of these words its id contains first.
class ResourcesStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
  std::string Description() const override;
  // The id of the item that the player gets; 0 for none.
  uint8_t GetResourceType() const;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

class RemoveAdsStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
  std::string Description() const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

class CompassStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
  std::string Description() const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

class ResurrectionsStoreItem : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
  std::string Description() const override;

 private:
  void TakeEffect(Account& account, bool isRestored) const override;
};

// The tile of the coin store that leads to the free offers.
class GetFreeCoins : public StoreItem {
 public:
  using StoreItem::StoreItem;
  std::string Name() const override;
};
