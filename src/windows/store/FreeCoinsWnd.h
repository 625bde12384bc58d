// The offers by which the player earns coins, a row for each. A touch runs one, after asking for the player's account
// name where it needs that; the page is dimmed until the offer has paid or failed. A check that is still under way
// when the page is left pays all the same.
#pragma once

#include "store/offers/FreeCoinsManager.h"
#include "windows/store/WalletPage.h"

// A row: icon, name and coins of an offer.
class FreeCoinsItemView : public Component {
 public:
  explicit FreeCoinsItemView(const FreeCoinsItem& item) : _item(item) {}

  Event<const FreeCoinsItem&> Clicked;

  void OnCreated() override;

 private:
  const FreeCoinsItem& _item;
};

class FreeCoinsWnd : public WalletPage {
 public:
  explicit FreeCoinsWnd(StoreService& store = StoreService::Instance(),
                        FreeCoinsManager& offers = FreeCoinsManager::Instance())
      : WalletPage(store), _offers(offers) {}

  Event<> Closed;  // by the player, after it has hidden

  void OnBack() override;

 protected:
  void Build(Ui ui) override;
  void OnShown() override;

 private:
  Routine ListOffers();
  void OnOfferClicked(const FreeCoinsItem& item);
  Routine AskForAccount(const FreeCoinsItem* item, Caption title);
  void OnCoinsGainFailed(CoinsGainFailedReason reason);
  void AskAgain(const char* title);

  FreeCoinsManager& _offers;
  Control<UIScrollViewAdv> _rows;
};
