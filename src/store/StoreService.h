// The store as windows and game see it: the price list, buying, and the wallet in step with the server. It also keeps
// the catalogue of skins up to date: which packs are offered, and what each skin costs.
//
//   StoreService& store = StoreService::Instance();
//   store.Init();                        // at the start of the game
//   store.RestorePurchaseRoutine();      // when a window opens, once IsConfigLoaded; MarketUpdated follows
//   store.Purchase("compass");           // PurchaseSucceeded or PurchaseFailed follows
//
// docs/how-it-works.md follows a purchase to the server. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "store/Account.h"
#include "store/items/StoreItemSet.h"

class WalletSession;

class StoreService : public Component {
 public:
  enum class FailedReason { NotEnoughMoney, MarketFailed, MarketCancelled };

  // Made on first use; it outlives scenes and ends with the engine.
  static StoreService& Instance();
  explicit StoreService(SkinPackSet& skins);

  Account& Wallet() { return _account; }

  // ---- The price list ----
  // Loads it, unless that is done or under way.
  void Init();
  bool IsConfigLoaded() const { return _isConfigLoaded; }
  Event<> ConfigLoaded;  // also when there is none to be had

  const std::vector<std::unique_ptr<StoreItem>>& AllItems() const { return _storeItemSet.AllItems(); }
  StoreItem* GetItem(std::string_view id) const { return _storeItemSet.GetItem(id); }  // or none

  bool IsCoinsStoreAvailable() const { return _storeItemSet.IsAvailable(StoreItemType::Coins); }
  bool IsFreeCoinsStoreAvailable() const { return _storeItemSet.IsAvailable(StoreItemType::FreeCoinsItem); }
  bool IsRemoveAdsAvailable() const { return _storeItemSet.IsAvailable(StoreItemType::RemoveAds); }
  bool IsResourcesAvailable() const { return _storeItemSet.IsAvailable(StoreItemType::Resources); }
  bool IsResurrectionsAvailable() const { return _storeItemSet.IsAvailable(StoreItemType::Resurrections); }
  bool IsCompassAvailable() const { return _storeItemSet.IsAvailable(StoreItemType::Compass); }

  // ---- The wallet ----
  // Compares it with the server's copy, unless that is under way. Within 10 seconds, and never inside the call, one of
  // the two events follows; without a server the device's own wallet counts.
  void RestorePurchaseRoutine();
  // For whoever needs the connection: gives up the comparison under way, and no event follows.
  void StopRestoringPurchases();
  Event<> MarketUpdated;
  Event<int, const std::string&> UpdateAvailable;  // -2, and the server's words: this version may not go on
  // There is a price list, and the wallet has been compared once.
  bool IsInitialized() const { return _storeItemSet.Initialized() && _isInitialized; }

  // ---- The phone's billing service (the till), for coin packs ----
  // Starts it, unless that is under way: first with the game, to deliver what an earlier run was paid for and could
  // not. When it is ready, coin packs have their PriceString and their bonus.
  void InitBillerInternal();
  bool IsBillerStartInit() const { return _isBillerStartInit; }
  bool Initialised() const { return _isBillerReady; }
  Event<> BillerReady, BillerFailedToInit;

  // ---- Buying: for coins inside the call, at the till later. A failure changes nothing. ----
  void Purchase(std::string_view itemId);
  void Purchase(const StoreItem& item);
  Event<const StoreItem&> PurchaseSucceeded;  // also for each item of a wallet that came back from the server
  Event<FailedReason, float> PurchaseFailed;  // with the coins that are missing, else 0

  void OnCreated() override;

 private:
  Routine LoadConfig();
  void UpdateSkins();
  void AccountOnPurchasesRestored(bool needUpdate);
  void OnMarketUpdated();
  void OnBillerStarted(bool isReady);
  void LocalizePrices();
  void PayWithCoins(const StoreItem& item);
  void PurchaseStoreItem(const StoreItem& item);  // for money, at the till
  bool DeliverReceipts();
  void Deliver(const StoreItem& item, const std::string& receipt = "");
  void OnPurchaseFailed(FailedReason reason);

  SkinPackSet& _skins;
  StoreItemSet _storeItemSet;
  Account _account;
  WalletSession* _walletSession = nullptr;  // on the same object
  RoutineHandle _loading;
  bool _isConfigLoaded = false, _isInitialized = false, _isBillerStartInit = false, _isBillerReady = false;
};
