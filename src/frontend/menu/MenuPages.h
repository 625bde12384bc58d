// The buttons of the menu that open a window and no more: options, store, skins, help and the problem report.
#pragma once

#include "engine/scene/Component.h"

class AdsService;
class MainMenu;
class MenuPrompts;

class MenuPages : public Component {
 public:
  MenuPages(MainMenu& menu, MenuPrompts& prompts, AdsService& ads) : _menu(menu), _prompts(prompts), _ads(ads) {}

 private:
  MainMenu& _menu;
  MenuPrompts& _prompts;
  AdsService& _ads;
};
