// A page that sells: the store and the list of skins. When coins run short it steps aside for the coin store, or for
// the free offers where no coins are sold, and comes back when that is left.
#pragma once

#include "windows/store/BuyItemWnd.h"
#include "windows/store/WalletPage.h"

class FreeCoinsWnd;
class StoreWnd;

class SalesPage : public WalletPage {
 public:
  // Hides it and the pages that it has led to, and raises Closed.
  void Close();
  // With the flag that it was opened with.
  Event<bool> Closed;
  // It is shown, or will come back when the page that it has led to is left.
  bool Enabled() const { return _isOpen; }

  void OnBack() override;

 protected:
  using WalletPage::WalletPage;

  void Open(bool inGame);
  virtual void Dismiss();       // as Close, without the event
  virtual void ComeBack() = 0;  // from another page

  bool AreCoinsToBeHad() const { return _store.IsCoinsStoreAvailable() || _store.IsFreeCoinsStoreAvailable(); }
  void OpenMoreCoins();
  void OpenFreeCoins();

  void Offer(const StoreItem& item);  // in the purchase dialog
  void TellOfMissingCoins(float missing);
  BuyItemWnd& BuyItemWindow();

  void OnShown() override;

  bool _isInGame = false;
  const StoreItem* _lastClickedItem = nullptr;  // that was too dear: it is offered again after the coin store

 private:
  Routine OfferUpdate(std::string message);

  bool _isOpen = false;
  Handle<BuyItemWnd> _buyItemWindow;
  Handle<StoreWnd> _coinsStoreWnd;
  Handle<FreeCoinsWnd> _freeCoinsWnd;
};
