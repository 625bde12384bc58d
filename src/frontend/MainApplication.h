// The first scene, and again the first after each game: it starts the store and hands over to the menu.
#pragma once

#include "engine/scene/Component.h"
#include "ui/Ui.h"

void BuildMainApplication();

class MainApplication : public Component {
 public:
  void OnCreated() override;
  void OnStarted() override { Start(LoadMainMenu()); }

 private:
  Routine LoadMainMenu();

  Ui _uiRoot;  // the menu's backdrop, until the menu is there
};
