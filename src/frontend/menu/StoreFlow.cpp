/*
 * Opens the store and the skins through Page, which dims the menu first and brings the buttons
 * back on closing. Both windows are made once and reused.
 */
#include "frontend/menu/StoreFlow.h"

#include "core/Audio.h"
#include "core/settings/OptionsStorage.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/menu/MenuPrompts.h"
#include "windows/base/AdsService.h"

void StoreFlow::OnCreated() {
  Listen(_menu.StoreClicked, [this] { OpenStore(StoreItemType::None); });
  Listen(_prompts.SkinsEntered, [this] { Page(_skins).Show("", false); });
  Listen(_ads.RemoveAdsBtnClick, [this] { OfferToRemoveAds(); });
  Listen(_menu.ClosingAllWindows, [this] { CloseWindows(); });
}

// Dims the menu for it.
template <typename T>
T& StoreFlow::Page(Handle<T>& page) {
  _menu.SetMainButtonsState(false);
  _menu.SetFadeSpriteState(true, MainMenu::Fade::Dark);
  if (page) return *page;
  // Reached only when the window has just been made, so each window has a single listener.
  Listen(MainMenu::Page(page).Closed, [this](bool) {
    Audio::PlayButtonClick();
    _menu.SetMainButtonsState(OptionsStorage::EulaAccepted());  // a banner may stand beside the licence, too
    Audio::PlaySounds();
  });
  return *page;
}

void StoreFlow::OpenStore(StoreItemType offered) {
  Page(_store).SetEnabledState(true, false, offered);
}

void StoreFlow::OfferToRemoveAds() {
  Audio::PlayButtonClick();
  // Comes before OpenStore, because closing a store or skin list that is open shows the main
  // buttons again, and Page then hides them.
  _menu.CloseAllWindows();
  OpenStore(StoreItemType::RemoveAds);
}

void StoreFlow::CloseWindows() {
  if (_store && _store->Enabled()) _store->SetEnabledState(false, false);
  if (_skins && _skins->Enabled()) _skins->Close();
}
