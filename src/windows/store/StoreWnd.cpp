#include "windows/store/StoreWnd.h"

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/BadWordFilter.h"
#include "engine/platform/Preferences.h"
#include "services/ads/AdsManager.h"
#include "services/platform/SocialAuth.h"
#include "skins/SkinPackSet.h"
#include "store/items/ResourcesStoreItem.h"
#include "store/items/StoreItemFactory.h"
#include "windows/base/PlayerName.h"
#include "windows/store/SkinListWnd.h"
#include "windows/store/StoreItemView.h"

using Result = DefaultWnd::Result;
using FailedReason = StoreService::FailedReason;

namespace {

constexpr int kTilesInLine = 4;

// Here a bad word is told of before the signs that are not allowed.
const char* FaultOfName(const std::string& name) {
  return BadWordFilter::Contains(name) ? "Constants.BanMessages.BadWordsInName" : FaultOfPlayerName(name);
}

const char* NameOf(FailedReason reason) {
  constexpr const char* kNames[] = {"NotEnoughMoney", "MarketFailed", "MarketCancelled"};
  return kNames[static_cast<int>(reason)];
}

}  // namespace

void StoreWnd::Build(Ui ui) {
  const PageUi page = BuildPage(ui, Term("Store_Title"));
  const float tileHeight = IsMarket() ? Theme::WareTile : Theme::CoinTile;
  _tiles = page.content.ScrollCells("Items", {0, tileHeight}, kTilesInLine).Inset();
  _restorePurchasesButton = AddControl(page.bar.Button("Restore", Term("Store_RESTORE_PURCHASES"), [this] {
    Acknowledge();
    Start(AskToRestorePurchases());
  }));
  _moreCoinsButton = AddControl(page.bar.MainButton("MoreCoins", Term("Store_BUY_MORE_COINS"), [this] {
    Acknowledge();
    OpenMoreCoins();
  }));
}

// ---- Coming and going ----

void StoreWnd::SetEnabledState(bool state, bool inGame, StoreItemType showItemType, uint8_t showResType) {
  SLogger::Log(LogComponents::Store, fmt::format("SetEnabledState {}, is shown {}, type {}", state, IsShown(),
                                                 IsMarket() ? "Items" : "Coins"));
  if (!state) return Dismiss();
  if (IsShown()) return;
  _showItemType = showItemType;
  _showResType = showResType;
  Open(inGame);
  _tiles.Clear();
  UpdateButtons();
  Start(CheckSocialAuth());
}

void StoreWnd::OnShown() {
  SalesPage::OnShown();
  ListenWhileShown(_store.PurchaseFailed, std::bind_front(&StoreWnd::OnPurchaseFailed, this));
  ListenWhileShown(_store.PurchaseSucceeded, [this](const StoreItem& item) {
    RemoveOwnedTiles();
    if (item.Type == StoreItemType::Coins) SetState(State::Ready);
  });
  ListenWhileShown(_store.MarketUpdated, [this] { RemoveOwnedTiles(); });
  ListenWhileShown(_store.BillerReady, [this] {
    if (IsMarket()) return;
    SLogger::LogWarning("StoreWnd OnCoinsItemUpdated");
    AddItems();
  });
  ListenWhileShown(_store.BillerFailedToInit, [this] {
    if (!IsMarket()) Start(OnBillerFailedToInit());
  });
}

void StoreWnd::Dismiss() {
  if (_skinListWnd) _skinListWnd->SetEnabledState(false, _isInGame);
  SalesPage::Dismiss();
}

bool StoreWnd::IsSkinListShown() const {
  return _skinListWnd && _skinListWnd->IsShown();
}

// ---- Before the list: each step starts the next ----

Routine StoreWnd::CheckSocialAuth() {
  if (SocialAuth::CanAuthenticate() && !OptionsStorage::SkipRecommendedSocialAuth()) {
    const Caption message = Term("Store_GAME_CENTER_LOGIN", SocialAuth::SocialPlatformName());
    const Result result =
        co_await DialogWnd().Show(Term("Store_Title"), message, Term("Store_LOGIN"), Term("Store_SKIP"));
    if (result == Result::LeftButton) co_return void(Start(AuthenticateViaSocial()));
    OptionsStorage::SkipRecommendedSocialAuth.Set(true);
  }
  Start(CheckMultiplayerName());
}

Routine StoreWnd::AskToRestorePurchases() {
  const Caption message = Term("Store_RESTORE_PURCHASES_DIALOG", SocialAuth::SocialPlatformName());
  const Result result =
      co_await DialogWnd().Show(Term("Store_Title"), message, Term("Store_LOGIN"), DefaultWnd::Cancel());
  if (result == Result::LeftButton) Start(AuthenticateViaSocial());
}

Routine StoreWnd::AuthenticateViaSocial() {
  if (!SocialAuth::IsAuthenticated()) {
    SetState(State::Loading);
    const Answer<bool> completed = Next(SocialAuth::AuthenticateCompleted);
    SocialAuth::Authenticate();
    co_await completed;
    SetState(State::Ready);
  }
  UpdateButtons();
  Start(CheckMultiplayerName());
}

// The wallet's session logs in with the name.
Routine StoreWnd::CheckMultiplayerName() {
  constexpr InputOptions kField{.maxChars = Constants::InputMaxLengths::PlayerName};
  while (OptionsStorage::PlayerName().empty()) {
    const std::string suggestion = SocialAuth::IsAuthenticated() ? SocialAuth::UserName() : "";
    InputWnd().Input().SetHint(Term("Constants.Messages.EnterAkkaNameLabel"));
    const ::InputWnd::Entry entry = co_await InputWnd().Show(Term("Constants.Messages.EnterStoreNameLabel"),
                                                             Term("Constants.Messages.EnterNameMessage"), suggestion,
                                                             DefaultWnd::Ok(), DefaultWnd::Cancel(), kField);
    if (entry.result != Result::LeftButton) co_return Close();
    if (const char* fault = FaultOfName(entry.text)) {
      co_await MessageWnd().Show(Term("Constants.Messages.EnterStoreNameLabel"), Term(fault));
    } else {
      OptionsStorage::PlayerName.Set(entry.text);
      Preferences::Flush();
    }
  }
  Start(InitItems());
}

// The wallet is compared at each showing, but only the first comparison is waited for.
Routine StoreWnd::InitItems() {
  if (!_store.IsInitialized()) SetState(State::Loading);
  if (!_store.IsConfigLoaded()) co_await Next(_store.ConfigLoaded);
  _store.RestorePurchaseRoutine();
  if (!_store.IsInitialized()) co_await Next(_store.MarketUpdated);
  if (IsMarket() || _store.Initialised()) co_return AddItems();
  SetState(State::Loading);
  _store.InitBillerInternal();
}

Routine StoreWnd::OnBillerFailedToInit() {
  SetState(State::Ready);
  co_await MessageWnd().Show(Term("Constants.Errors.Error"), Term("Constants.Errors.StoreError"));
  Close();
}

// ---- The list ----

void StoreWnd::AddItems() {
  SetState(State::Ready);
  UpdateButtons();
  _tiles.Clear();
  for (const auto& item : _store.AllItems()) {
    if (IsListed(*item)) AddTile(*item);
  }
  if (!IsMarket() && _store.IsFreeCoinsStoreAvailable()) AddTile(StoreItemFactory::GetFreeCoinStoreItem());
  _tiles->ResetPosition();

  const StoreItem* preselected = Preselected();
  _showItemType = StoreItemType::None;
  if (_lastClickedItem) preselected = std::exchange(_lastClickedItem, nullptr);
  if (preselected && !IsOwned(*preselected)) OnItemClicked(*preselected);
}

bool StoreWnd::IsListed(const StoreItem& item) const {
  if (IsOwned(item)) return false;
  if (!IsMarket()) return item.Type == StoreItemType::Coins;
  switch (item.Type) {
    case StoreItemType::Coins:
    case StoreItemType::FreeCoinsItem:
    case StoreItemType::Skin:
      return false;
    case StoreItemType::Resources:
      return _isInGame && Globals::IsSurvival();
    case StoreItemType::RemoveAds:
      return AdsManager::IsConfigValid();
    default:
      return true;
  }
}

bool StoreWnd::IsOwned(const StoreItem& item) const {
  const bool isPack = item.Type == StoreItemType::SkinPack;
  const SkinPack* pack = isPack ? SkinPackSet::Instance().GetSkinPackById(item.Id) : nullptr;
  return (pack && pack->IsUnlocked()) || (!item.Consumable && _store.Wallet().IsItemAlreadyBought(item.Id));
}

const StoreItem* StoreWnd::Preselected() const {
  const StoreItem* candidate = nullptr;
  for (const auto& item : _store.AllItems()) {
    if (item->Type != _showItemType || !IsListed(*item)) continue;
    if (const auto* pack = dynamic_cast<const ResourcesStoreItem*>(item.get())) {
      if (pack->GetResourceType() != _showResType || (candidate && candidate->Price <= pack->Price)) continue;
    }
    candidate = item.get();
  }
  return candidate;
}

void StoreWnd::AddTile(const StoreItem& item) {
  const Control<StoreItemView> tile =
      _tiles.Tile(item.Id).Add<StoreItemView>(item, IsMarket() ? Theme::WareIcon : Theme::OfferIcon);
  tile->Listen(tile->Clicked, [this](const StoreItem& clicked) { OnItemClicked(clicked); });
}

void StoreWnd::RemoveOwnedTiles() {
  for (StoreItemView* tile : _tiles.Object().FindAllInChildren<StoreItemView>()) {
    if (IsOwned(tile->Item())) tile->Object().Destroy();
  }
}

void StoreWnd::UpdateButtons() {
  _restorePurchasesButton.SetShown(IsMarket() && SocialAuth::CanAuthenticate());
  _moreCoinsButton.SetShown(IsMarket() && AreCoinsToBeHad());
}

// ---- Buying ----

void StoreWnd::OnItemClicked(const StoreItem& item) {
  Acknowledge();
  if (item.Type == StoreItemType::GetFreeCoins) return OpenFreeCoins();
  if (item.Type == StoreItemType::SkinPack) return OpenSkinList(item.Id);
  if (item.IsGameMarketItem()) return Offer(*(_offered = &item));
  SetState(State::Loading);
  _store.Purchase(item);
}

void StoreWnd::OpenSkinList(const std::string& skinPackId) {
  if (!_skinListWnd) Listen(MakeOnce(_skinListWnd, _store).Closed, [this](bool) { ComeBack(); });
  Hide();
  _skinListWnd->SetShade(Shade());
  _skinListWnd->Show(skinPackId, _isInGame);
}

void StoreWnd::OnPurchaseFailed(FailedReason reason, float missing) {
  SLogger::Log(LogComponents::Store, std::string("On purchase failed ") + NameOf(reason));
  SetState(State::Ready);
  if (reason == FailedReason::MarketFailed) {
    MessageWnd().Show(Term("Store_PURCHASE_FAILED_TITLE"), Term("Store_PURCHASE_FAILED_HINT"));
  } else if (reason == FailedReason::NotEnoughMoney) {
    _lastClickedItem = _offered;
    TellOfMissingCoins(missing);
  }
}
