// The kinds of store items that have only a name, a description and an effect on the wallet. StoreItemFactory makes
// them. Those with more are ResourcesStoreItem and offers/FreeCoinsItem.
#pragma once

#include <string>

#include "core/text/LanguageWrapper.h"
#include "store/Account.h"
#include "store/items/StoreItem.h"

// Coins for money.
struct CoinsStoreItem : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override {
    return std::to_string(PurchasedAmount) + " " + LanguageWrapper::Get("Store_COINS");
  }
  void TakeEffect(Account& account, bool) const override { account.AddCoins(PurchasedAmount); }
};

// The tile of the coin store that leads to the free offers.
struct GetFreeCoins : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override { return LanguageWrapper::Get("Store_GET_FREE_COINS"); }
};

// Its id is the skin's.
struct SkinStoreItem : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override { return Id; }
  void TakeEffect(Account& account, bool isRestored) const override {
    if (!isRestored) account.UnlockSkin(Id);
  }
};

// All skins of the pack with its id.
struct SkinPackStoreItem : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override { return NameFromStoreConfig; }
  std::string Description() const override { return LanguageWrapper::Get("SKIN_SKINPACK"); }
  void TakeEffect(Account& account, bool) const override { account.UnlockSkinPack(Id); }
};

struct RemoveAdsStoreItem : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override { return LanguageWrapper::Get("Store_RemoveAds"); }
  std::string Description() const override { return LanguageWrapper::Get("Store_RemoveAds_DESCRIPTION"); }
  void TakeEffect(Account& account, bool) const override { account.RemoveAds(); }
};

struct CompassStoreItem : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override { return LanguageWrapper::Get("Store_COMPASS"); }
  std::string Description() const override { return LanguageWrapper::Get("Store_COMPASS_DESCRIPTION"); }
  void TakeEffect(Account& account, bool) const override { account.UnlockCompass(); }
};

struct ResurrectionsStoreItem : StoreItem {
  using StoreItem::StoreItem;
  std::string Name() const override { return WithAmount(LanguageWrapper::Get("Store_Resurrections")); }
  std::string Description() const override { return LanguageWrapper::Get("Store_Resurrections_DESCRIPTION"); }
  void TakeEffect(Account& account, bool) const override { account.AddResurrections(PurchasedAmount); }
};
