// The store. As the market it sells packs of skins, resources and help for coins; as the coin store, which the market
// and the list of skins open by themselves, it sells coins for money and leads to the free offers.
//
//   StoreWnd& store = Window::Make<StoreWnd>();
//   store.SetEnabledState(true, true, StoreItemType::Compass);      // in a game, with the compass on offer
//   co_await Next(store.Closed);
//
// Before it lists anything it suggests signing in, asks for a name if the player has none, and waits until the wallet
// has been compared with the server's copy once. Closed comes once, when the player has left all its pages.
#pragma once

#include <cstdint>

#include "windows/store/SalesPage.h"

class SkinListWnd;

class StoreWnd : public SalesPage {
 public:
  enum class StoreTypeEnum { Coins, Items };

  explicit StoreWnd(StoreTypeEnum storeType = StoreTypeEnum::Items, StoreService& store = StoreService::Instance())
      : SalesPage(store), _storeType(storeType) {}

  // With `showItemType` it opens at such an item: of resources the cheapest pack of the item `showResType`. Resources
  // are sold only `inGame`, in survival. Hiding raises nothing; Close does.
  void SetEnabledState(bool state, bool inGame, StoreItemType showItemType = StoreItemType::None,
                       uint8_t showResType = 0);
  bool IsSkinListShown() const;

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
  void Dismiss() override;
  void ComeBack() override { SetEnabledState(true, _isInGame); }

 private:
  bool IsMarket() const { return _storeType == StoreTypeEnum::Items; }

  Routine CheckSocialAuth();
  Routine AskToRestorePurchases();
  Routine AuthenticateViaSocial();
  Routine CheckMultiplayerName();
  Routine InitItems();
  Routine OnBillerFailedToInit();

  void AddItems();
  bool IsListed(const StoreItem& item) const;
  bool IsOwned(const StoreItem& item) const;
  const StoreItem* Preselected() const;
  void AddTile(const StoreItem& item);
  void RemoveOwnedTiles();
  void UpdateButtons();

  void OnItemClicked(const StoreItem& item);
  void OpenSkinList(const std::string& skinPackId);
  void OnPurchaseFailed(StoreService::FailedReason reason, float missing);

  StoreTypeEnum _storeType;
  StoreItemType _showItemType = StoreItemType::None;
  uint8_t _showResType = 0;
  const StoreItem* _offered = nullptr;  // last in the purchase dialog
  Control<UIScrollViewAdv> _tiles;
  Ui _restorePurchasesButton, _moreCoinsButton;
  Handle<SkinListWnd> _skinListWnd;
};
