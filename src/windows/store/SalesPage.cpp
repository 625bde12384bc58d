/*
 * Holds what selling pages have in common: opening and closing, the way to more coins, and the
 * purchase dialog. _isOpen is set by Open and cleared by Dismiss, so it stays true while the page
 * is hidden in favour of a coin page. The windows it leads to are made at first use and kept, and
 * when a coin page is left, ComeBack of the derived class takes over.
 */
#include "windows/store/SalesPage.h"

#include <cmath>

#include "core/log/SLogger.h"
#include "core/settings/PlatformDependentConstants.h"
#include "net/Multiplayer.h"
#include "services/platform/PlatformServices.h"
#include "windows/store/FreeCoinsWnd.h"
#include "windows/store/StoreWnd.h"

// ---- Coming and going ----

void SalesPage::Open(bool inGame) {
  _isInGame = inGame;
  _isOpen = true;
  Window::Show();
}

void SalesPage::OnShown() {
  WalletPage::OnShown();
  ListenWhileShown(_store.UpdateAvailable, [this](int code, const std::string& message) {
    if (code == GameError::ERROR_VERSION_UPDATE_REQUIRED) Start(OfferUpdate(message));
  });
}

// The message is taken by value, since the routine waits for the player after the event has ended.
Routine SalesPage::OfferUpdate(std::string message) {
  const Caption text = message.empty() ? Term("Constants.Messages.CriticalUpdateAvailable") : Verbatim(message);
  const DefaultWnd::Result result = co_await DialogWnd().Show(Term("MainMenu_UPDATE_AVAILABLE"), text,
                                                              Term("MainMenu_DOWNLOAD"), DefaultWnd::Cancel());
  if (result == DefaultWnd::Result::LeftButton) {
    PlatformServices::Get().browser->Open(PlatformDependentConstants::UpdateLinkAtStore());
  }
  // The page closes whichever button was pressed.
  Close();
}

void SalesPage::OnBack() {
  Acknowledge();
  Close();
}

void SalesPage::Close() {
  SLogger::Log(LogComponents::Store, "Close");
  // Comes before the event, so a listener already finds Enabled() false.
  Dismiss();
  Closed.Raise(_isInGame);
}

void SalesPage::Dismiss() {
  if (_coinsStoreWnd) _coinsStoreWnd->SetEnabledState(false, false);
  if (_freeCoinsWnd) _freeCoinsWnd->Hide();
  // Forgotten here, so that the next opening does not offer an item from this visit.
  _lastClickedItem = nullptr;
  _isOpen = false;
  Hide();
}

// ---- More coins ----

void SalesPage::OpenMoreCoins() {
  if (!AreCoinsToBeHad()) return;
  // The test above has made sure that free offers exist if no coins are sold.
  if (!_store.IsCoinsStoreAvailable()) return OpenFreeCoins();
  if (!_coinsStoreWnd) {
    _coinsStoreWnd = &Make<StoreWnd>(StoreWnd::StoreTypeEnum::Coins, _store);
    Listen(_coinsStoreWnd->Closed, [this](bool) { ComeBack(); });
  }
  // Hide and not Dismiss: the open flag and the last clicked item are needed for the return.
  Hide();
  _coinsStoreWnd->SetShade(Shade());
  _coinsStoreWnd->SetEnabledState(true, _isInGame);
}

void SalesPage::OpenFreeCoins() {
  if (!_freeCoinsWnd) Listen(MakeOnce(_freeCoinsWnd, _store).Closed, [this] { ComeBack(); });
  Hide();
  _freeCoinsWnd->SetShade(Shade());
  _freeCoinsWnd->Show();
}

// ---- The purchase dialog ----

BuyItemWnd& SalesPage::BuyItemWindow() {
  // Returning early keeps the listeners below from being attached a second time.
  if (_buyItemWindow) return *_buyItemWindow;
  BuyItemWnd& dialog = Dialog(_buyItemWindow, _store);
  Listen(dialog.Closed, [](BuyItemWnd::Result) { Acknowledge(); });
  Listen(dialog.DialogBuyPressed, [this](BuyItemWnd::DialogType type) {
    if (type == BuyItemWnd::DialogType::MoreCoins) OpenMoreCoins();
  });
  return dialog;
}

void SalesPage::Offer(const StoreItem& item) {
  BuyItemWindow().Init(item);
  BuyItemWindow().Show();
}

void SalesPage::TellOfMissingCoins(float missing) {
  // The amount is rounded to a whole number, so 99.6 missing coins are shown as 100.
  BuyItemWindow().Init(Term("Store_NOT_ENOUGHT_COINS_TITLE"),
                       Term("Store_NeedXCoins", fmt::format("{:.0f}", std::nearbyint(missing))), "coins3",
                       BuyItemWnd::DialogType::MoreCoins);
  BuyItemWindow().Show();
}
