// What befalls a game from outside, and what can be asked of its pause, its nights and its worlds on the disk.

#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "driver/GameSteps.h"
#include "driver/SuddenDeath.h"
#include "driver/Sweep.h"
#include "driver/WindowSteps.h"
#include "engine/scene/Scenes.h"
#include "game/Game.h"
#include "game/flows/Leaving.h"
#include "hud/HUD.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "store/Account.h"
#include "store/StoreService.h"
#include "world/items/Item.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

// ---- The disk ----

// No file of this program can grow.
void SetDiskFailing(bool fails) {
  // Without this the first write beyond the limit would end the whole process by a signal.
  // Ignored, it makes the write fail with an error that the game can handle.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  // Only the soft limit moves. The hard one stays as it is, so the process may raise the soft
  // limit back to it when the disk is to work again.
  limit.rlim_cur = fails ? 0 : limit.rlim_max;
  if (setrlimit(RLIMIT_FSIZE, &limit) != 0) throw NotPossibleError("The size of files cannot be limited");
}

// Hits each file whose name begins with "level.dat", so a copy with a longer name is damaged as
// well. Opening the stream empties the file, and nothing but the short text remains.
void DamageTheWorld(Words&) {
  for (const auto& entry : std::filesystem::directory_iterator(Globals::SavedGame->Path())) {
    if (entry.path().filename().string().starts_with("level.dat")) std::ofstream(entry.path()) << "This is no level";
  }
}

void DamageTheLand(Words&) {
  for (const std::filesystem::path& region : Folders::EntriesOf(Globals::SavedGame->RegionDirectory())) {
    std::ofstream(region) << "This is no land";
  }
}

// Nothing tells what is in their folder.
void SetWorldsHidden(bool areHidden) {
  const std::filesystem::path worlds = Folders::Persistent() / Constants::SaveDirName,
                              aside = worlds.string() + "-hidden";
  // The link has to go before the folder returns, since a directory cannot be renamed onto
  // something that is not one. Removing it takes away the link itself and follows nothing.
  if (!areHidden) {
    std::filesystem::remove(worlds);
    return std::filesystem::rename(aside, worlds);
  }
  std::filesystem::rename(worlds, aside);
  // A link to itself never resolves, so whatever opens or lists this path gets an error instead of
  // an empty folder. The real worlds wait untouched under the other name.
  std::filesystem::create_symlink(worlds, worlds);
}

// ---- Nights ----

// "sleep in 3 64 5 until woken": night after night, until one is not skipped.
int nightsSlept = 0;
// Each round sets the clock to the start of the night, taps the bed and waits until the player has
// control again. If it is still night then, somebody has broken the sleep. That night is not
// counted: woken in the third one, nightsSlept is 2. After 400 skipped nights the step gives up.
void SleepUntilWoken(Words& words) {
  constexpr int kMostNights = 400;
  const Vector3 bed = words.NextPoint();
  // These words are only for the reader of a journey; the step does the same without them.
  words.Take("until woken");
  for (nightsSlept = 0; nightsSlept < kMostNights; ++nightsSlept) {
    Playing().Clock().Init(TimeController::NightStart);
    Journey::Do(fmt::format("tap {} {} {}", bed.x, bed.y, bed.z));
    // The fade must be there right after the tap. Without this check a refused bed would look like
    // a night that was broken at once, because the player never lost control.
    if (!HUD::Instance()->Fade()) throw NotPossibleError("The player cannot sleep");
    Journey::RunUntil([] { return Playing().Input().IsInputEnabled(); }, "The player did not get up");
    if (TimeController::IsNight()) return;
  }
  throw InvalidOperationError("Nobody came");
}

const Journey::Steps kSteps([] {
  Journey::AddStep("let the disk fail", [](Words&) { SetDiskFailing(true); });
  Journey::AddStep("let the disk be full", [](Words&) { SuddenDeath::IsDiskFull = true; });
  // Takes back both kinds of trouble, whichever of them was set.
  Journey::AddStep("let the disk work", [](Words&) {
    SetDiskFailing(false);
    SuddenDeath::IsDiskFull = false;
  });
  Journey::AddStep("hide all worlds", [](Words&) { SetWorldsHidden(true); });
  Journey::AddStep("show all worlds", [](Words&) { SetWorldsHidden(false); });
  Journey::AddStep("damage the world", DamageTheWorld);
  Journey::AddStep("damage the land", DamageTheLand);
  Journey::AddStep("delete the world", [](Words&) { Folders::DeleteTree(Globals::SavedGame->Path()); });
  Journey::AddStep("sleep in", SleepUntilWoken);
  // The cursor goes to the end first, so that each Backspace finds something before it. The number
  // of presses is taken once, before the text starts to shrink.
  Journey::AddStep("retype", [](Words& words) {
    SceneObject& field = NextWidget(words);
    TouchWidget(field, 2);
    Journey::Do("key End");
    for (size_t i = field.Find<InputField>()->Text().size(); i > 0; --i) Journey::Do("key Backspace");
    Journey::Do("type " + words.Rest());
  });
  Journey::AddStep("load the price list", [](Words&) {
    StoreService::Instance().Init();
    Journey::RunUntil([] { return StoreService::Instance().IsConfigLoaded(); }, "No price list came");
  });
  // The item comes first and its count second. The count is narrowed to eight bits, so it has to
  // lie between 0 and 255.
  Journey::AddStep("deliver", [](Words& words) {
    const Item& item = NextItem(words);
    Account::Instance().TakeResources({ItemStack(item, uint8_t(words.NextInt()))});
    Journey::RunFrames(1);
  });

  Journey::AddValue("nights slept", [](Words&) { return nightsSlept; });
  // Looks only at the roots of the scenes, so an arrow that hangs below another object is not
  // counted.
  Journey::AddValue("flying arrows", [](Words&) {
    const auto isArrow = [](const SceneObject* root) { return root->Name() == "Arrow"; };
    return std::count_if(Scenes::Roots().begin(), Scenes::Roots().end(), isArrow);
  });
  Journey::AddValue("ticks", [](Words&) { return Playing().Clock().Ticks(); });
  Journey::AddValue("clock runs", [](Words&) { return !Playing().Clock().IsPaused(); });
  Journey::AddValue("has control", [](Words&) { return Playing().Input().IsInputEnabled(); });
  Journey::AddValue("resurrections", [](Words&) { return Account::Instance().Resurrections(); });
  Journey::AddValue("is in a world", [](Words&) { return Scenes::Find("Game") != nullptr; });
  // The list of saved games is read anew for each question, and the name has to match exactly.
  Journey::AddValue("has world", [](Words& words) {
    const std::vector<SavedGame> games = GetSavedGames();
    const std::string name = words.Next();
    return std::any_of(games.begin(), games.end(), [&](const SavedGame& game) { return game.GameName() == name; });
  });

  Sweep::Add("SaveFailedWnd", [] { Window::Make<SaveFailedWnd>().Ask(Term("Constants.Errors.DiskFull")); });
});

}  // namespace
