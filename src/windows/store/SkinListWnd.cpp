/*
 * Shows one pack of skins at a time in a grid of reused tiles, and lets the player wear, buy or
 * export them. The menu's ItemSelected event fills the grid. A click puts on an unlocked skin and
 * opens the preview of a locked one. Wallet and store answer purchases by events, which refresh
 * the prices, put on the new skin or tell of missing coins. _lastClickedItem carries the wanted
 * item across a visit to the coin store.
 */
#include "windows/store/SkinListWnd.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "engine/platform/Device.h"
#include "net/Multiplayer.h"
#include "services/platform/AndroidPermissionsManager.h"
#include "skins/ExportSkin.h"
#include "skins/SkinHelper.h"
#include "store/GalleryService.h"
#include "windows/store/SkinItemView.h"
#include "windows/store/SkinPackDropDownMenu.h"
#include "windows/store/SkinPreviewWnd.h"

using Result = DefaultWnd::Result;

namespace {

constexpr int kTilesInLine = 6;
constexpr int kLeastDiscount = 10;  // percent, for a badge

}  // namespace

void SkinListWnd::Build(Ui ui) {
  const PageUi page = BuildPage(ui, Term("OptionsWnd_SKIN"));
  const Ui packs = AddControl(page.corner.Gap(Theme::Padding).Popup("Packs").Width(Theme::PackList));
  _packs = &*packs.Add<SkinPackDropDownMenu>(_store);
  Listen(_packs->ItemSelected, [this](const SkinPack& pack) { OnSkinPackSelected(pack); });
  // The coins are in the corner before the pack list is added, so they are moved behind it.
  page.corner["Coins"].MoveToEnd();
  page.corner.SetShown(PlatformDependentConstants::IsStoreAvailable);

  _grid = page.content.ScrollCells("Skins", {0, Theme::WareTile}, kTilesInLine).Inset();

  AddControl(page.bar.Button("Export", Term("SKINLISTWND_EXPORT_SKIN"), [this] { Start(ExportWornSkin()); }));
  AddControl(page.bar.Button("MoreCoins", Term("Store_BUY_MORE_COINS"), [this] {
    Acknowledge();
    // Coins are asked for here without a certain item in mind, so none is to be offered on the
    // return.
    _lastClickedItem = nullptr;
    OpenMoreCoins();
  })).SetShown(PlatformDependentConstants::IsStoreAvailable);
  _buySkinPackBtn = AddControl(
      page.bar.MainButton("BuyPack", Term("SkinListWnd_BuySkinPack"), [this] { OnBuySkinPackBtnClicked(); }));
  // The button starts hidden; UpdatePrices shows it once a locked pack is selected, and decides
  // about the badge as well.
  _discount = AddBadge(_buySkinPackBtn.Hide(), "Discount").Over(Side::Top, {0, Theme::SmallGap});

  _exporter = &Object().Add<ExportSkin>(GalleryService::SaveFileToGallery);
}

// ---- Coming and going ----

void SkinListWnd::Show(const std::string& skinPackId, bool inGame) {
  Open(inGame);
  // An earlier selection may still be waiting for the store and would later replace this one with
  // its own pack.
  _selecting.Stop();
  _selecting = Start(ShowSelection(skinPackId));
}

void SkinListWnd::ComeBack() {
  // Going through Show runs ShowSelection again, which offers the remembered item. If no pack was
  // selected yet, the empty id leads to the pack of the worn skin.
  Show(_packs->SelectedItem() ? _packs->SelectedItem()->Id : "", _isInGame);
  if (_store.IsCoinsStoreAvailable()) Audio::PlaySounds();  // the till may have stopped them
}

void SkinListWnd::OnShown() {
  SalesPage::OnShown();
  ListenWhileShown(_store.Wallet().SkinUnlocked, [this](const std::string& id) { OnSkinUnlocked(id); });
  ListenWhileShown(_store.Wallet().SkinPackUnlocked, [this](const std::string&) { UpdatePrices(); });
  ListenWhileShown(_store.MarketUpdated, [this] { UpdatePrices(); });
  ListenWhileShown(_store.PurchaseFailed, std::bind_front(&SkinListWnd::OnPurchaseFailed, this));
}

Routine SkinListWnd::ShowSelection(std::string skinPackId) {
  if (!_store.IsInitialized()) {
    SetState(State::Loading);
    // Asked first, because waiting for an event that has already passed would leave the page
    // loading.
    if (!_store.IsConfigLoaded()) co_await Next(_store.ConfigLoaded);
    _store.RestorePurchaseRoutine();
    co_await Next(_store.MarketUpdated);
    SetState(State::Ready);
  }
  _packs->Fill();
  if (skinPackId.empty()) {
    _packs->SetSelectedItemIndex(SkinHelper::GetCurrentSkinPackIndx());
  } else {
    _packs->SetSelectedItem(skinPackId);
  }
  // Comes after the selection, since OfferAgain looks at the selected pack.
  if (_lastClickedItem) OfferAgain(*_lastClickedItem);
}

// Unless the server's wallet has brought it meanwhile.
void SkinListWnd::OfferAgain(const StoreItem& item) {
  const SkinPack* pack = _packs->SelectedItem();
  if (!pack || pack->IsUnlocked()) return;
  // Anything but a single skin, such as a whole pack, goes to the purchase dialog. A skin goes
  // back to its preview, provided the selected pack has it and it is still locked.
  if (item.Type != StoreItemType::Skin) return Offer(item);
  const auto skin = std::ranges::find(pack->Skins, item.Id, &Skin::Id);
  if (skin != pack->Skins.end() && !skin->IsUnlocked) ShowPreview(*skin);
}

int SkinListWnd::SelectedSkinId() const {
  return SkinHelper::GetCurrentSkinIndx();
}

// ---- The grid ----

void SkinListWnd::OnSkinPackSelected(const SkinPack& pack) {
  const Skin& worn = SkinHelper::GetSkin(OptionsStorage::Skin());
  SkinItemView* selected = nullptr;
  size_t count = 0;
  for (const Skin& skin : pack.Skins) {
    // Skins that are not available take no tile, and count leaves no gap for them: ten skins with
    // two unavailable fill places 0 to 7.
    if (!skin.IsAvailable) continue;
    SkinItemView& tile = TileAt(count++);
    tile.Init(skin, _packs->SelectedIndex());
    // Compared by address, so a skin with the same index in another pack is not taken for the worn
    // one.
    if (&skin == &worn) selected = &tile;
  }
  // Tiles left over from a larger pack are switched off and kept. After twelve skins, a pack of
  // eight switches off places 8 to 11.
  for (size_t i = 0; i < _tiles.size(); i++) _tiles[i]->Object().SetActive(i < count);
  UpdatePrices();
  Multiplayer::Instance().SetUserActive();

  // The reset must come before Reveal, or it would undo the scrolling to the worn skin.
  _grid->ResetPosition();
  if (!selected) return;
  selected->SetSelected(true);
  _grid->Reveal(selected->Object());
  const Vector3 place = selected->Object().Position();
  SLogger::Log(LogComponents::Store, fmt::format(" selectedItemPosition ({}, {})", place.x, place.y));
}

SkinItemView& SkinListWnd::TileAt(size_t place) {
  // The caller counts up from 0, so a place without a tile is the next one at the end, and the new
  // tile's index equals its place.
  if (place < _tiles.size()) return *_tiles[place];
  SkinItemView& tile = *_grid.Tile(fmt::format("{:03}", place)).Add<SkinItemView>();
  // Attached when the tile is made and not at each refill, so that one click is reported once.
  Listen(tile.Clicked, [this](SkinItemView& clicked) { OnSkinClicked(clicked); });
  return *_tiles.emplace_back(&tile);
}

void SkinListWnd::UpdatePrices() {
  const SkinPack* pack = _packs->SelectedItem();
  if (!pack) return;
  // Tiles that are switched off take part too; they still hold a skin from an earlier pack.
  for (SkinItemView* tile : _tiles) tile->UpdatePrice();
  _buySkinPackBtn.SetShown(!pack->IsUnlocked());
  const int percent = DiscountOf(*pack);
  _discount.SetShown(percent >= kLeastDiscount).Set(Term("Store_FREE", percent));
}

// How much less the pack costs than its locked skins one by one, in whole percent.
int SkinListWnd::DiscountOf(const SkinPack& pack) const {
  double sum = 0;
  for (const Skin& skin : pack.Skins) {
    const StoreItem* item = _store.GetItem(skin.Id);
    // Unlocked skins and those without a store item do not count, so the discount shrinks as skins
    // are bought one by one.
    if (item && !skin.IsUnlocked) sum += item->Price;
  }
  const StoreItem* whole = _store.GetItem(pack.Id);
  // Locked skins for 300 and 200 against a pack for 400 give (500 - 400) * 100 / 500 = 20.
  // Fractions are cut off, and a pack dearer than the rest gives 0. The test of the sum also
  // prevents a division by zero.
  return whole && sum > 0 ? int(std::clamp((sum - whole->Price) * 100 / sum, 0.0, 100.0)) : 0;
}

// ---- Wearing and buying ----

void SkinListWnd::OnSkinClicked(SkinItemView& tile) {
  Acknowledge();
  const Skin& skin = tile.GetSkin();
  if (!skin.IsUnlocked) return ShowPreview(skin);
  // Each tile is set, so the mark of the skin worn before goes in the same pass.
  for (SkinItemView* each : _tiles) each->SetSelected(each == &tile);
  SkinHelper::SaveSkin(_packs->SelectedIndex(), skin.Index);
}

void SkinListWnd::ShowPreview(const Skin& skin) {
  // Remembered in case the coins run short: OfferAgain then opens this preview once more. It is
  // null when the store does not have the skin.
  _lastClickedItem = _store.GetItem(skin.Id);
  SkinPreviewWnd& preview = Dialog(_skinPreviewWnd, _store);
  preview.Init(skin.Index, _packs->SelectedIndex());
  preview.Show();
}

void SkinListWnd::OnBuySkinPackBtnClicked() {
  Acknowledge();
  const SkinPack* pack = _packs->SelectedItem();
  _lastClickedItem = pack ? _store.GetItem(pack->Id) : nullptr;
  // A pack that the store does not have cannot be offered, and the click then has no further
  // effect.
  if (!_lastClickedItem) return;
  Offer(*_lastClickedItem);
  SLogger::Log(LogComponents::Store, "OnBuySkinPackBtnClicked " + _lastClickedItem->Name());
}

void SkinListWnd::OnSkinUnlocked(const std::string& id) {
  UpdatePrices();
  for (SkinItemView* tile : _tiles) {
    // A tile that is switched off may hold the same skin from an earlier pack, so it is passed
    // over. The lock is tested because OnSkinClicked would otherwise open the preview instead of
    // putting the skin on.
    if (tile->IsActive() && tile->GetSkin().Id == id && tile->GetSkin().IsUnlocked) OnSkinClicked(*tile);
  }
}

void SkinListWnd::OnPurchaseFailed(StoreService::FailedReason reason, float missing) {
  // The message about coins has a button that leads to OpenMoreCoins, from where ComeBack returns
  // to the item.
  reason == StoreService::FailedReason::NotEnoughMoney ? TellOfMissingCoins(missing) : SetState(State::Dimmed);
}

// ---- Export ----

Routine SkinListWnd::ExportWornSkin() {
  Acknowledge();
  const Caption title = Term("OptionsWnd_EXPORTSKIN");
  const Result wish = co_await DialogWnd().Show(title, Term("OptionsWnd_EXPORTSKIN_Message"), Term("Common_EXPORT"),
                                                DefaultWnd::Cancel());
  if (wish != Result::LeftButton) co_return;

  const bool isOnAndroid = Device::Get().platform == Device::Platform::Android;
  // On other platforms the export goes ahead without this question.
  if (isOnAndroid && !AndroidPermissionsManager::IsStoragePermissionGranted()) {
    SetState(State::Dimmed);
    // Both answers are requested before the dialog opens, so that neither event is missed if it
    // comes during the call. The loop then ends with whichever arrives first.
    const auto granted = Next(AndroidPermissionsManager::PermissionGranted);
    const auto denied = Next(AndroidPermissionsManager::PermissionDenied);
    AndroidPermissionsManager::ShowStoragePermissionDialogWindow();
    while (!granted.IsGiven() && !denied.IsGiven()) co_await NextFrame();
    // A refusal ends the export and takes back the dimming. After a grant the state goes straight
    // on to loading.
    if (!granted.IsGiven()) co_return SetState(State::Ready);
  }

  SetState(State::Loading);
  // Requested before the export starts, which might otherwise finish before anyone is waiting.
  const Answer<bool> finished = Next(_exporter->ExportFinished);
  Start(_exporter->Export());
  const bool isExported = co_await finished;
  // Set before the result is looked at, so the page is released after a failed export as well.
  SetState(State::Ready);
  if (!isExported) co_return void(MessageWnd().Show(title, Term("Constants.Errors.Error")));

  const Result look = co_await DialogWnd().Show(Term("Constants.Messages.OpenPhotoGallery"),
                                                Term("Constants.Messages.OpenPhotoGalleryDialog"), Term("Common_YES"),
                                                Term("Common_NO"));
  if (look == Result::LeftButton) GalleryService::OpenGallery();
}
