/*
 * Registers the windows of the main menu with the sweep, each with a function that brings it up.
 * The list of worlds needs files on disk: ShowWorlds creates the sample worlds that are missing,
 * and DeleteWorlds, given as the undo, removes them again. Both take their paths from
 * SampleWorlds, so a world added there is created and deleted alike.
 */
#include "core/settings/Constants.h"
#include "driver/Sweep.h"
#include "engine/platform/Folders.h"
#include "frontend/menu/EulaWnd.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/menu/MenuPrompts.h"
#include "frontend/worlds/NewGameWnd.h"
#include "frontend/worlds/PremadeMaps.h"
#include "frontend/worlds/SinglePlayerWnd.h"

namespace {

std::vector<SavedGame> SampleWorlds() {
  const auto saved = Folders::Persistent() / Constants::SaveDirName;
  const auto creative = saved / Constants::CreativeSaveDirName, survival = saved / Constants::SurvivalSaveDirName;
  return {{creative / "WWWWWWWWWWWWWWWW", "WWWWWWWWWWWWWWWW"},
          {survival / "Sweep hill", "Sweep hill"},
          {creative / "Sweep harbour", "Sweep harbour"},
          {survival / "Sweep cave", "Sweep cave"}};
}

void ShowWorlds() {
  // A world that is already there is left as it is, so showing the window again copies nothing
  // twice.
  for (SavedGame& game : SampleWorlds()) {
    if (!game.Exists()) PremadeMaps::CopyTo(game, 1);
  }
  Window::Make<SinglePlayerWnd>().Show();
}

void DeleteWorlds() {
  for (SavedGame& game : SampleWorlds()) game.Delete();
}

// Returns the menu because the entry for the controls prompt attaches MenuPrompts to that menu's
// own object.
MainMenu& ShowMenu() {
  MainMenu& menu = Window::Make<MainMenu>();
  menu.Show();
  menu.SetMainButtonsState(true);
  return menu;
}

const Journey::Steps kWindows([] {
  Sweep::Add("MainMenu", ShowMenu);
  Sweep::Add("InputCheckboxWnd-controls", [] {
    MainMenu& menu = ShowMenu();
    menu.Object().Add<MenuPrompts>(menu).VerifyTouchCapability(true, true);
  });
  Sweep::Add("EulaWnd", [] { Window::Make<EulaWnd>().Show(); });
  Sweep::Add("NewGameWnd", [] { Window::Make<NewGameWnd>().Ask(); });
  Sweep::Add("SinglePlayerWnd", ShowWorlds, {.undo = DeleteWorlds});
});

}  // namespace
