// Something that the store sells or gives away: one block of the price list. Its kind knows what it is called and what
// buying it does; StoreItems.h lists the kinds. Items live as long as the StoreService.
#pragma once

#include <string>
#include <string_view>

class Account;

enum class StoreItemType {
  Coins,
  GetFreeCoins,
  FreeCoinsItem,
  Skin,
  SkinPack,
  Item,
  Resources,
  RemoveAds,
  Compass,
  Resurrections,
  None
};

// What the price list says of an item.
struct StoreItemData {
  std::string Id;  // also in the wallet, and of its icon
  std::string NameFromStoreConfig;
  float Price = 0;  // coins; money for a coin pack
  std::string DescriptionFromStoreConfig;
  StoreItemType Type = StoreItemType::None;
  bool Consumable = false;  // it can be bought again and again, and the wallet does not record it
  int PurchasedAmount = 0;  // of coins, resources or resurrections
};

class StoreItem : public StoreItemData {
 public:
  explicit StoreItem(StoreItemData data) : StoreItemData(std::move(data)) {}
  virtual ~StoreItem() = default;

  // ---- In the player's language ----
  virtual std::string Name() const { return "Item"; }
  virtual std::string Description() const { return "Description"; }

  bool IsGameMarketItem() const;  // paid with coins
  bool IsFreeCoinsItem() const { return Type == StoreItemType::FreeCoinsItem; }
  std::string InAppId() const;  // at the till; empty for all but coin packs
  std::string AnalyticsId() const;
  float RoundedPrice() const;  // half up; bonuses go by it

  // Before it is paid: gives what belongs into a world. False, and nothing has changed, when that is not possible.
  virtual bool HandOver(Account& /*account*/) const { return true; }
  // Gives the player all else that it holds. A new purchase also plays a sound and goes to analytics; a restored one
  // does not.
  void Purchased(Account& account, bool isRestored) const;

  // Sets DiscountPercent of a pack of coins or resources, given how much the smallest pack holds for a price of 1.
  void CalculateFreeCoinsPercent(float ratio);

  int DiscountPercent = 0;             // how much more it holds than its price would buy in small packs
  std::string PriceString;             // of a coin pack, in the player's currency, once the till is ready
  bool IsAvailableToPurchase = false;  // likewise: the till offers it

 protected:
  // The text of the term prefix + Id + suffix.
  std::string TextOfId(const char* prefix, const char* suffix = "") const;
  // The text with PurchasedAmount in place of "[X]".
  std::string WithAmount(std::string_view text) const;

 private:
  virtual void TakeEffect(Account& /*account*/, bool /*isRestored*/) const {}
};
