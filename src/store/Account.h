// The wallet: coins, resurrections and what was bought for good. It lives in the settings and is written at each
// change; the skins that it holds are unlocked in the catalogue.
//
//   Listen(Account::Instance().CoinsValueChanged, [this](int coins) { Show(coins); });
//   if (Account::Instance().ResurrectPlayer()) GetUp();
//
// The room server keeps a copy for the device and one for each user who signs in, see WalletSession. When the player's
// copy comes, the one with the higher MarketOperationVersion counts. If another's wallet is here, it goes, but for what
// no server has heard of yet: that is added to the copy. Main thread only.
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"

class ItemStack;
class SkinPackSet;
class StoreItemSet;

class Account {
 public:
  // The one that StoreService owns; defined in StoreService.cpp.
  static Account& Instance();
  Account(const StoreItemSet& priceList, SkinPackSet& skins);

  // ---- Coins ----
  int Coins() const;
  void SetCoins(int coins);      // fewer than none are an ArgumentOutOfRangeError
  void AddCoins(int64_t coins);  // or takes them; stops at 0 and at the largest int
  Event<int> CoinsValueChanged;  // the balance, also when it is the same

  // ---- Resurrections ----
  int Resurrections() const;
  void AddResurrections(int count);
  // Spends one. False when there is none.
  bool ResurrectPlayer();

  // ---- What was bought for good ----
  // Some ids would come back from the server as others, or not at all.
  static bool CanKeep(std::string_view storeItemId);
  bool IsItemAlreadyBought(std::string_view storeItemId) const { return _purchases.contains(storeItemId); }
  bool IsCompassUnlocked() const;

  // Raises MarketOperationVersion. Records the id if the price list has it and it is neither consumable nor a skin
  // pack, which counts as its skins.
  void AddPurchase(const std::string& purchaseId, bool autoPersistPurchase);

  // ---- The effects of store items, called by StoreItem::Purchased ----
  void RemoveAds();
  void UnlockCompass();
  void UnlockSkin(const std::string& id) { SkinUnlocked.Raise(id); }
  void UnlockSkinPack(const std::string& id);
  // Puts them into the open world and saves that, before they are paid. False, and nothing has changed, when there is
  // no such world or the disk refuses it. The game sets this.
  std::function<bool(const std::vector<ItemStack>&)> TakeResources = [](const auto&) { return false; };

  Event<> AdsRemoved, CompassUnlocked;
  Event<const std::string&> SkinUnlocked, SkinPackUnlocked;  // the id; the catalogue already shows it

  // ---- The server's copy ----
  // Rises with each operation. Set it to -1 when the player has signed in to another wallet than this one.
  int MarketOperationVersion() const;
  void SetMarketOperationVersion(int version);
  bool IsPlayers() const;  // else it is another user's or the device's, or no server has told yet

  std::string EncodePurchases() const;
  // Takes the server's copy when that is newer, or as new and the coins here cannot be deciphered; else calls Persist.
  // An empty or faulty copy changes nothing.
  void DecodePurchases(std::string_view text);
  Event<bool> PurchasesRestored;  // after DecodePurchases: whether the copy was taken

  // What the server answers when it is asked for the player's copy. Afterwards the wallet is the player's. When there
  // is no copy, the wallet becomes it, whosever it was.
  void CompareWithServer(std::string_view answer);

  // Writes the wallet to the disk, and then has it saved on the server: WalletSession hears the event and sends its
  // text. One that the disk refuses, that is another's, or whose coins cannot be deciphered, is not sent.
  void Persist();
  Event<const std::string&> PersistRequested;
  void NoteSaved(const std::string& wallet);  // the server has it

 private:
  void ReadPurchases();
  void UnlockBoughtSkins();
  void FindOwner();
  void CountOperation();
  void BecomeTheFirstCopy();

  const StoreItemSet& _priceList;
  SkinPackSet& _skins;
  std::set<std::string, std::less<>> _purchases;  // the setting has them in the order of buying, joined by "&"
};
