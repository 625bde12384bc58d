// The way out of the menu: hands a world to the game or to the converter, behind the loading screen. A full-screen ad
// that is ready for that place comes first.
//
//   launcher.SetProgress(30, Term("MainMenu_DOWNLOADING"));       // while a room's world is on its way
//   launcher.LoadGameLevel(SavedGame(folder, name), GameLauncher::Mode::Multiplayer);
//
// Cancel on the loading screen drops the connection to the room server and starts the menu anew.
#pragma once

#include "engine/scene/Component.h"
#include "storage/SavedGame.h"
#include "ui/Caption.h"

class MainMenu;

class GameLauncher : public Component {
 public:
  enum class Mode { SinglePlayer, Multiplayer };
  explicit GameLauncher(MainMenu& menu) : _menu(menu) {}

  // Both let the menu fade behind the loading screen first.
  void OpenWorld(SavedGame game);
  void ConvertMap(SavedGame game);
  // At once. The world's name and its types are in Globals already.
  void LoadGameLevel(SavedGame game, Mode mode);

  // Shows the loading screen; without a text its title stays.
  void SetProgress(int percent, Caption text = {});
  void HideProgressBar();  // when it is shown

  // Before the menu ends: whatever is still on its way stops.
  Event<> Cancelled;

  void OnCreated() override;

 private:
  Routine FadeThen(const char* title, void (GameLauncher::*next)(SavedGame), SavedGame game);
  void LoadSinglePlayer(SavedGame game);
  void LoadConverter(SavedGame game);
  void HandOver(SavedGame game, Mode mode);
  Routine LoadAfterThisFrame(std::string_view scene);
  Routine ShowAdThenLoad();
  void Cancel();

  MainMenu& _menu;
};
