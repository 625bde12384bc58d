// Where the player chooses who to be. A touch wears an unlocked skin at once, and offers a locked one; buttons buy the
// whole pack, lead to more coins, and export the worn skin as a picture.
//
//   SkinListWnd& skins = Window::Make<SkinListWnd>();
//   skins.Show("", false);
//   co_await Next(skins.Closed);
//
// Closed comes once, when the player has left all its pages.
#pragma once

#include <string>
#include <vector>

#include "windows/store/SalesPage.h"

class ExportSkin;
class SkinItemView;
class SkinPack;
class SkinPackDropDownMenu;
class SkinPreviewWnd;
struct Skin;

class SkinListWnd : public SalesPage {
 public:
  explicit SkinListWnd(StoreService& store = StoreService::Instance()) : SalesPage(store) {}

  // At that pack; with an empty id at the worn skin. The first showing waits for price list and wallet.
  void Show(const std::string& skinPackId, bool inGame);
  void Show() override { Show("", _isInGame); }
  void SetEnabledState(bool state, bool inGame) { state ? Show("", inGame) : Dismiss(); }  // raises nothing

  int SelectedSkinId() const;  // of the worn skin, in its pack

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
  void ComeBack() override;

 private:
  Routine ShowSelection(std::string skinPackId);
  void OfferAgain(const StoreItem& item);

  void OnSkinPackSelected(const SkinPack& pack);
  SkinItemView& TileAt(size_t place);
  void UpdatePrices();
  int DiscountOf(const SkinPack& pack) const;

  void OnSkinClicked(SkinItemView& tile);
  void ShowPreview(const Skin& skin);
  void OnBuySkinPackBtnClicked();
  void OnSkinUnlocked(const std::string& id);
  void OnPurchaseFailed(StoreService::FailedReason reason, float missing);

  Routine ExportWornSkin();

  Handle<SkinPackDropDownMenu> _packs;
  Control<UIScrollViewAdv> _grid;
  std::vector<SkinItemView*> _tiles;  // children of the grid; those that a pack does not need are hidden
  Ui _buySkinPackBtn, _discount;
  Handle<SkinPreviewWnd> _skinPreviewWnd;
  ExportSkin* _exporter = nullptr;  // on the same object
  RoutineHandle _selecting;
};
