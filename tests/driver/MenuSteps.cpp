// The main menu: what a journey cannot bring about by touches, and what the menu has done.

#include <fstream>

#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "driver/Journey.h"
#include "driver/Watches.h"
#include "engine/platform/Folders.h"
#include "engine/scene/SceneTree.h"
#include "engine/scene/Scenes.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/worlds/PremadeMaps.h"
#include "frontend/worlds/SavedGameListItem.h"
#include "game/Game.h"
#include "game/MemoryController.h"
#include "windows/base/ProgressBar.h"

using Journey::Words;

namespace {

// The year counts from 1900, so 130 is 2030, and months count from 0, so June is 5. Noon keeps the
// day right even if mktime moves the time by an hour for summer time. The result is worked out
// once and captured, so the clock stands still until the next call.
void SetDate(int day, int month) {
  std::tm noon{};
  noon.tm_year = 130;
  noon.tm_mon = month - 1;
  noon.tm_mday = day;
  noon.tm_hour = 12;
  SeasonalTexturesLoader::Now = [time = std::mktime(&noon)] { return time; };
}

// The agreement is marked as accepted before the scene loads, so the scene finds it so from its
// first frame. Once the menu exists, 20 more frames pass before the next step may touch it.
void OpenMenu(Words&) {
  OptionsStorage::EulaAccepted.Set(true);
  Scenes::Load(Constants::Scenes::MainApplication);
  Journey::RunFrames(1);
  Journey::RunUntil([] { return Scenes::FindOnly<MainMenu>() != nullptr; }, "The menu did not open");
  Journey::RunFrames(20);
}

// The flag is still set when the watcher of the next run begins.
void Crash(Words&) {
  // The order matters: the flag is set after the old controller was told to go and before Instance
  // is asked for again, so the new start finds it true.
  MemoryController::Instance().Object().Destroy();
  OptionsStorage::IsApplicationStarted.Set(true);
  MemoryController::Instance();
}

// "creative Home", or "Home" in survival.
SavedGame NextWorld(Words& words) {
  // Take removes "creative" only if it stands there, so the next word is the name in both forms.
  const auto type = words.Take("creative") ? Constants::CreativeSaveDirName : Constants::SurvivalSaveDirName;
  const std::string name = words.Next();
  return {Folders::Persistent() / Constants::SaveDirName / type / name, name};
}

// With 3, the creative world "Map3" is chosen and premade map 3 copied into it. The choice comes
// first because the copy goes to whatever world Globals::SavedGame then holds.
void OpenPremadeMap(Words& words) {
  const int map = words.NextInt();
  ChooseWorld(fmt::format("Map{}", map), GameType::Creative, MapType::Saved);
  PremadeMaps::CopyTo(*Globals::SavedGame, map);
  Journey::Do("come back");
}

// A file stands where the folder of the creative worlds is to be.
void BlockCreativeWorlds(Words&) {
  const auto folder = Folders::Persistent() / Constants::SaveDirName / Constants::CreativeSaveDirName;
  // The folder has to go, with any creative worlds in it, because a file cannot be opened for
  // writing where a folder stands. The parent is created because a stream makes no folders.
  Folders::DeleteTree(folder);
  std::filesystem::create_directories(folder.parent_path());
  std::ofstream(folder) << "in the way";
}

// The rest of the line becomes the content of reinstall.php. The stream closes with its statement,
// so the file is complete before the server starts on that folder.
void StartServerThatSays(Words& words) {
  const auto documents = Folders::Persistent() / "documents";
  std::filesystem::create_directories(documents);
  std::ofstream(documents / "reinstall.php") << words.Rest() << "\n";
  Journey::Do("start server with " + documents.string());
}

// "go to and fro 100 times": into the first world of the list and back.
void GoToAndFro(Words& words) {
  for (int times = words.NextInt(); times > 0; times--) {
    for (const char* step :
         {"press MainMenu/SinglePlayer", "press SinglePlayerWnd/00000", "wait until playing = true", "leave"}) {
      OptionsStorage::GamesStarted.Set(0);  // no rate prompt
      Journey::Do(step);
    }
  }
  // Words left over at the end of a line are an error, so the closing "times" is taken here. A
  // line without it works as well.
  words.Take("times");
}

// Kilobytes at the last "mark the heap". It is 0 before that, and "heap growth" then gives the
// whole heap.
int markedHeap = 0;

// Counts the active rows of the list. With withScreenshot, a row whose picture has the texture of
// "unseen-world" is left out, so the difference between the two counts is the worlds without a
// picture of their own.
size_t CountWorlds(bool withScreenshot) {
  size_t count = 0;
  for (SavedGameListItem* row : Interface::Root().FindAllInChildren<SavedGameListItem>()) {
    const auto& picture = Control<Sprite>(Ui(row->Object())["Screenshot"])->GetPicture();
    if (row->IsActive() && (!withScreenshot || picture.texture != Pictures::Get("unseen-world").texture)) count++;
  }
  return count;
}

// Fixes the date at 1 June before any journey begins, so a run does not depend on the real day.
// The step "date" replaces it.
const Journey::Steps kSteps([] {
  SetDate(1, 6);
  Journey::AddStep("date", [](Words& words) {
    // Read in a statement of its own, because C++ does not fix the order in which arguments are
    // evaluated, and the day comes first in the line.
    const int day = words.NextInt();
    SetDate(day, words.NextInt());
  });
  Journey::AddStep("open menu", OpenMenu);
  Journey::AddStep("crash", Crash);
  // Makes the call that components get at the end, while the engine itself goes on.
  Journey::AddStep("tell of the program's end",
                   [](Words&) { SceneTree::TellAll([](Component& component) { component.OnQuit(); }); });
  Journey::AddStep("count entries", [](Words& words) { OptionsStorage::GamesStarted.Set(words.NextInt()); });
  Journey::AddStep("open premade map", OpenPremadeMap);
  Journey::AddStep("block creative worlds", BlockCreativeWorlds);
  Journey::AddStep("start server that says", StartServerThatSays);
  Journey::AddStep("go to and fro", GoToAndFro);
  Journey::AddStep("mark the heap", [](Words&) { markedHeap = HeapKilobytes(); });

  Journey::AddValue("heap growth", [](Words&) { return HeapKilobytes() - markedHeap; });
  Journey::AddValue("has folder of", [](Words& words) { return NextWorld(words).Exists(); });
  Journey::AddValue("listed worlds", [](Words&) { return CountWorlds(false); });
  Journey::AddValue("listed screenshots", [](Words&) { return CountWorlds(true); });
  Journey::AddValue("kind of world", [](Words&) {
    // Indexed by the number of the map type, so the order here must follow the enum. A result
    // reads like "survival-flat-peaceful".
    constexpr const char* kMaps[] = {"random", "flat", "saved"};
    return fmt::format("{}-{}-{}", Globals::IsSurvival() ? "survival" : "creative", kMaps[int(Globals::MapType.load())],
                       Globals::MobType == MobType::Normal ? "normal" : "peaceful");
  });
  Journey::AddValue("loading progress", [](Words&) { return ProgressBar::Get().Progress; });
  Journey::AddValue("entries", [](Words&) { return OptionsStorage::GamesStarted(); });
  Journey::AddValue("view distance", [](Words&) { return OptionsStorage::ChunkletLookRadius(); });
});

}  // namespace
