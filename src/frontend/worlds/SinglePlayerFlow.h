// From the list of worlds into one of them: opening, making, converting, uploading and deleting. Whatever fails or is
// cancelled leads back to the list.
#pragma once

#include "frontend/worlds/NewGameWnd.h"
#include "frontend/worlds/SinglePlayerWnd.h"

class GameLauncher;
class MainMenu;
class MenuPrompts;

class SinglePlayerFlow : public Component {
 public:
  SinglePlayerFlow(MainMenu& menu, MenuPrompts& prompts, GameLauncher& launcher)
      : _menu(menu), _prompts(prompts), _launcher(launcher) {}

  void OnCreated() override;

 private:
  void ShowWorlds();
  Routine ChooseWorld();
  Routine AskToDelete(SavedGame game);
  Routine NameNewWorld();
  Routine CreateNewWorld(SavedGame game);
  void CloseWindows();

  MainMenu& _menu;
  MenuPrompts& _prompts;
  GameLauncher& _launcher;
  Handle<SinglePlayerWnd> _worlds;
  Handle<NewGameWnd> _newGame;
};
