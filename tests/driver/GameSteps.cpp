/*
 * Registers the steps and values of journeys that need an open world: opening, leaving and coming
 * back, settings, the clock, and what has changed in the world. They drive the game as a player
 * would, through windows and presses, and run frames until a condition holds or a patience runs
 * out. Opening chooses a world and then goes the same way as coming back: load a scene, wait for
 * the "Game" object, wait until it plays. The flags for threads and diary outlast each world and
 * are read while one opens, so a journey sets them before that.
 */
#include "driver/GameSteps.h"

#include "core/ThreadProcessor.h"
#include "core/TimeDate.h"
#include "core/settings/Constants.h"
#include "core/settings/Globals.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "driver/BackingOut.h"
#include "driver/SaveDiary.h"
#include "driver/WindowSteps.h"
#include "driver/WorldMemory.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "game/PlayState.h"
#include "game/flows/Leaving.h"
#include "player/Player.h"
#include "ui/Window.h"
#include "world/blocks/BlockIds.h"
#include "world/items/Item.h"
#include "world/items/ItemSet.h"

using Journey::NotPossibleError;
using Journey::Words;

// Looks the game up anew on each call, because leaving and coming back replaces the object.
Game& Playing() {
  SceneObject* object = Scenes::Find("Game");
  Game* game = object ? object->Find<Game>() : nullptr;
  if (!game) throw NotPossibleError("No world is open");
  return *game;
}
Player& ThePlayer() {
  return Playing().Player();
}
GameActions& TheActions() {
  return *Playing().Object().Find<GameActions>();
}
Map& TheMap() {
  return Playing().Map();
}

// Only x changes its sign between map and scene: "3 64 -2" becomes the scene point (-3, 64, -2).
Vector3 NextScenePoint(Words& words) {
  const Vector3 point = words.NextPoint();
  return {-point.x, point.y, point.z};
}

// Goes by way of the scene, since Scene2MapPosition takes a scene point and not one of the map.
Vector3i NextBlock(Words& words) {
  return Vector3i::Scene2MapPosition(NextScenePoint(words));
}

const Item& NextItem(Words& words) {
  const std::string name = words.Next();
  for (const Item* item : ItemSet::All()) {
    // For "ItemSet_COAL" this is 7, so the short key begins at 8: "COAL". Without an underscore,
    // npos + 1 wraps round to 0 and the short key is the whole name.
    const size_t at = item->Name().find('_');
    if (name == std::to_string(item->Id()) || name == item->Name().substr(at + 1) || name == item->Name()) return *item;
  }
  // Reached only when no item matched. It catches the sign by its number alone; its key would end
  // in the error below.
  if (name == std::to_string(BlockSet::SignItemId)) throw NotPossibleError("Rooms have no signs");
  throw ArgumentError("words", "There is no item " + name);
}

namespace {

// ---- Coming and going ----

// In each world that opens.
bool areThreadsFree = false, hasDiary = false;

// Of a world: fails at once when a window tells that it is damaged or not saved.
void Await(const std::function<bool()>& condition, const std::string& whatWentWrong) {
  Journey::RunUntil(
      [&] {
        // The search comes first because Playing() throws while no scene has a game, which is
        // normal during a load.
        const bool isDamaged = Scenes::Find("Game") && !Playing().IsOpen();
        // A game that is not open may just be loading, so it counts as damaged only once a window
        // shows too. A window about a failed save is enough by itself.
        if (Window::Top() && (isDamaged || dynamic_cast<SaveFailedWnd*>(Window::Top()))) {
          throw InvalidOperationError(whatWentWrong + ": " + TextOf(Window::Top()->Object()));
        }
        return condition();
      },
      whatWentWrong);
}

// Returns as soon as the "Game" object exists, while its world may still be loading. ComeBack
// waits for the rest; the step "begin to come back" stops here.
void BeginLoading() {
  if (!Globals::SavedGame) throw NotPossibleError("No world was played yet");
  Scenes::Load(Constants::Scenes::Empty);
  // RunUntil asks its condition before it runs any frame, so without this one the "Game" object of
  // the scene being left could still be found and end the wait at once.
  Journey::RunFrames(1);
  Journey::RunUntil([] { return Scenes::Find("Game") != nullptr; }, "The game's scene did not load");
  SetThreadsAsAsked();
}

// Into the world that was played last.
void ComeBack() {
  BeginLoading();
  Await([] { return Playing().IsPlaying(); }, "The world did not open");
  if (hasDiary) Playing().Object().Add<SaveDiary>(Playing());
}

// "open creative flat world Home seed 12"; one that is there already knows all but its name and "creative".
void OpenWorld(Words& words) {
  // The words are taken in this order only: "open flat creative world Home" fails, since
  // "creative" then stands where "world" is expected.
  const GameType game = words.Take("creative") ? GameType::Creative : GameType::Survival;
  const MapType map = words.Take("flat") ? MapType::Flat : MapType::Random;
  if (!words.Take("world")) throw ArgumentError("words", "Expected \"open world NAME\"");
  ChooseWorld(words.Next(), game, map);
  // Has to be set before ComeBack, which starts the loading.
  if (words.Take("seed")) Game::NewWorldSeed = words.NextInt();
  ComeBack();
}

// Throws when no world is open, so callers look for the "Game" object first.
bool IsLeaving() {
  return Playing().Object().Find<PlayState>()->IsLeaving();
}

// Backs out of whatever is open, until the pause menu or the death window shows. Answers its name, or nothing when the
// player turns out to be leaving.
std::string OpenTheMenu() {
  std::string name;
  const auto isOpen = [&] {
    if (!Scenes::Find("Game") || IsLeaving()) return true;
    const std::string top = Window::Top() ? Window::Top()->Object().Name() : "";
    // Both names are not empty, so the assignment keeps the name and the whole expression is true,
    // which ends the wait.
    if (top == "GameMenuWnd" || top == "DieWnd") return !(name = top).empty();
    BackOut();
    return false;
  };
  Journey::RunUntil(isOpen, "The menu did not open");
  return name;
}

// The disk takes as long as it likes. Afterwards the random numbers are the same in every run, and what happens every
// few frames happens in the same ones.
void Leave() {
  constexpr int kRound = 60;
  // Drawn before the wait, whose number of frames differs from run to run and with it how many
  // random numbers the game uses up. The later seed thus depends only on what came before leaving.
  const int chance = Random::Int(0, 1 << 24);
  // Asks again after each press, as the menu may have closed or the world may have gone without
  // it.
  while (Scenes::Find("Game") && !IsLeaving()) {
    Journey::Do("finger up 0 0 0");
    const std::string window = OpenTheMenu();
    if (!window.empty()) Journey::Do("press " + window + "/Quit");
  }
  Await([] { return !Scenes::Find("Game"); }, "The world is still open");
  // At frame 130 this runs 50 frames, up to 180. At an exact multiple of 60 it runs a full round.
  Journey::RunFrames(kRound - static_cast<int>(Time::FrameCount() % kRound));
  // Comes last, so that none of the frames above draws from the new seed.
  Random::SetSeed(static_cast<uint64_t>(chance));
}

// Backs out of all windows but that of death. A player whose presses have left the world comes back.
void BackToTheGame() {
  if (!Scenes::Find("Game") || IsLeaving()) {
    // Finishes the leaving that is under way before loading again. With no world left, its loop
    // and its wait end at once.
    Leave();
    return ComeBack();
  }
  const auto isBack = [] {
    if (!Window::Top() || Window::Top()->Object().Name() == "DieWnd") return true;
    BackOut();
    return false;
  };
  Journey::RunUntil(isBack, "A window does not close");
}

// ---- Settings, by their names in the window ----

void ChangeSetting(Words& words) {
  if (words.Take("radius")) return OptionsStorage::ChunkletLookRadius.Set(words.NextInt());
  if (words.Take("texture pack")) return OptionsStorage::TexturePack.Set(words.NextInt());
  if (words.Take("language")) return LanguageWrapper::SwitchLanguage(words.Next());
  if (words.Take("split controls")) return OptionsStorage::IsSplitControlMode.Set(words.NextInt());
  if (words.Take("left-handed")) return OptionsStorage::IsLeftHandedMode.Set(words.NextInt());
  if (words.Take("debug mode")) return OptionsStorage::IsDebugBuild.Set(words.NextInt());
  if (words.Take("resurrections")) return OptionsStorage::Resurrections.Set(words.NextInt());
  if (words.Take("invert y")) return OptionsStorage::InvertYAxis.Set(words.NextInt());
  if (words.Take("autojump")) return OptionsStorage::Autojump.Set(words.NextInt());
  throw ArgumentError("words", "There is no setting " + words.Rest());
}

// Kept outside the world, so that one can be compared with itself after leaving and coming back.
WorldMemory remembered;

const Journey::Steps kSteps([] {
  Journey::AddStep("open", OpenWorld);
  Journey::AddStep("let threads run", [](Words&) { areThreadsFree = true; });
  Journey::AddStep("keep a diary", [](Words&) { hasDiary = true; });
  Journey::AddStep("leave", [](Words&) { Leave(); });
  Journey::AddStep("come back", [](Words&) { ComeBack(); });
  Journey::AddStep("time", [](Words& words) {
    const int hours = words.NextInt();
    // "time 6 30" sets 6:30, and "time 6" sets 6:00.
    Playing().Clock().Init(TimeDate(hours, words.IsEmpty() ? 0 : words.NextInt(), 0).Ticks());
  });
  Journey::AddStep("back to the game", [](Words&) { BackToTheGame(); });
  Journey::AddStep("open the menu", [](Words&) { OpenTheMenu(); });
  Journey::AddStep("begin to come back", [](Words&) { BeginLoading(); });
  Journey::AddStep("set", [](Words& words) {
    ChangeSetting(words);
    // Without a world the setting is only stored; an open one has to be told to take up its
    // options again.
    if (Scenes::Find("Game")) Playing().Object().Find<PlayState>()->InitOptions(true);
  });
  Journey::AddStep("stop the clock", [](Words&) { TimeController::PauseTime(); });
  Journey::AddStep("remember", [](Words&) { remembered = WorldMemory(Playing()); });
  Journey::AddValue("tasks", [](Words&) { return ThreadProcessor::UnfinishedTasksCount(); });
  Journey::AddValue("has saved", [](Words&) { return Playing().Storage().LastSave().valid(); });
  Journey::AddValue("stored place", [](Words&) {
    // Read from the level file and not from the player, so it tells what was last written to disk.
    return Vector3i::Scene2MapPosition(Level::Load(Playing().Storage().Game().LevelFile())->player.position).ToString();
  });
  // Answers false without a world instead of throwing, so a journey can wait for it during a load.
  Journey::AddValue("playing", [](Words&) { return Scenes::Find("Game") && Playing().IsPlaying(); });
  Journey::AddTextValue("what has changed", [](Words&) {
    const std::string changes = WorldMemory(Playing()).Changes(remembered);
    // A word for no change gives journeys something to compare with: "expect what has changed =
    // nothing".
    return changes.empty() ? "nothing" : changes;
  });
});

}  // namespace

void SetThreadsAsAsked() {
  ThreadProcessor::SetSimulated(!areThreadsFree);
}
