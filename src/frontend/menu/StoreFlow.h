// From the menu into the store and the list of skins, and back. The cross beside a banner leads into the store from
// anywhere in the menu.
#pragma once

#include "engine/scene/Component.h"
#include "windows/store/SkinListWnd.h"
#include "windows/store/StoreWnd.h"

class AdsService;
class MainMenu;
class MenuPrompts;

class StoreFlow : public Component {
 public:
  StoreFlow(MainMenu& menu, MenuPrompts& prompts, AdsService& ads) : _menu(menu), _prompts(prompts), _ads(ads) {}

  void OnCreated() override;

 private:
  void OpenStore(StoreItemType offered);
  void OfferToRemoveAds();
  void CloseWindows();
  template <typename T>
  T& Page(Handle<T>& page);

  MainMenu& _menu;
  MenuPrompts& _prompts;
  AdsService& _ads;
  Handle<StoreWnd> _store;
  Handle<SkinListWnd> _skins;
};
