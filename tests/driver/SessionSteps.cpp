// What befalls a game from outside, and what can be asked of its pause, its nights and its worlds on the disk.

#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <map>

#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "driver/GameSteps.h"
#include "driver/Sweep.h"
#include "driver/WindowSteps.h"
#include "engine/Random.h"
#include "engine/scene/Scenes.h"
#include "entities/mobs/Mob.h"
#include "entities/things/DroppableItem.h"
#include "game/Game.h"
#include "game/flows/Leaving.h"
#include "hud/HUD.h"
#include "hud/toolbox/Toolbox.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "store/Account.h"
#include "store/StoreService.h"
#include "world/blocks/TileEntity.h"
#include "world/items/Item.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

// ---- The disk ----

// No file of this program can grow.
void SetDiskFailing(bool fails) {
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  limit.rlim_cur = fails ? 0 : limit.rlim_max;
  if (setrlimit(RLIMIT_FSIZE, &limit) != 0) throw NotPossibleError("The size of files cannot be limited");
}

void DamageTheWorld(Words&) {
  for (const auto& entry : std::filesystem::directory_iterator(Globals::SavedGame->Path())) {
    if (entry.path().filename().string().starts_with("level.dat")) std::ofstream(entry.path()) << "This is no level";
  }
}

// ---- Nights ----

// "sleep in 3 64 5 until woken": night after night, until one is not skipped.
int nightsSlept = 0;
void SleepUntilWoken(Words& words) {
  constexpr int kMostNights = 400;
  const Vector3 bed = words.NextPoint();
  words.Take("until woken");
  for (nightsSlept = 0; nightsSlept < kMostNights; ++nightsSlept) {
    Playing().Clock().Init(TimeController::NightStart);
    Journey::Do(fmt::format("tap {} {} {}", bed.x, bed.y, bed.z));
    if (!HUD::Instance()->Fade()) throw NotPossibleError("The player cannot sleep");
    Journey::RunUntil([] { return Playing().Input().IsInputEnabled(); }, "The player did not get up");
    if (TimeController::IsNight()) return;
  }
  throw InvalidOperationError("Nobody came");
}

// ---- Pressing whatever is there ----

using Tally = std::map<int, int>;  // by item

// What the player carries and wears, and all that is kept or lies in the loaded land.
Tally CountItems() {
  Tally tally;
  const auto count = [&](std::span<const SharedStack> stacks) {
    for (const SharedStack& stack : stacks) {
      if (stack) tally[stack->ItemId()] += stack->StackSize();
    }
  };
  count(ThePlayer().Inventory().Contents());
  count(ThePlayer().Inventory().ArmorContents());
  for (const ChunkPtr& chunk : TheMap().Chunks()) {
    for (const auto& tileEntity : chunk->TileEntities()) {
      if (tileEntity->Inventory()) count(tileEntity->Inventory()->Contents());
    }
    for (Entity* entity : chunk->Entities()) {
      if (auto* item = dynamic_cast<DroppableItem*>(entity)) count({&item->Stack(), 1});
    }
  }
  std::erase_if(tally, [](const auto& entry) { return entry.second == 0; });
  return tally;
}

// Slots that hold something are likelier than all those that are empty.
void PressAnyControl() {
  std::vector<SceneObject*> controls;
  for (Touchable* touchable : Interface::Root().FindAllInChildren<Touchable>()) {
    if (!touchable->IsActive() || !touchable->IsUsable()) continue;
    const Window* window = touchable->Object().FindInParents<Window>();
    if (Window::Top() && Window::Top()->GetRole() == Window::Role::Modal && window != Window::Top()) continue;
    const ToolBtn* slot = touchable->Object().Find<ToolBtn>();
    controls.insert(controls.end(), !slot ? 4 : slot->Stack() ? 8 : 1, &touchable->Object());
  }
  if (controls.empty()) throw NotPossibleError("There is nothing to press");
  SceneObject& control = *controls[size_t(Random::Int(0, int(controls.size())))];
  TouchWidget(control, Random::Int(0, 4) == 0 ? Random::Int(20, 140) : 2);
}

// While a window of the toolbox is open the world stands still for it, and only a recipe may change the count.
int countedPresses = 0;
void PressAnything(Words&) {
  Playing();
  if (!ToolboxWnd::IsShowing() || Window::Top()->GetRole() == Window::Role::Modal) return PressAnyControl();
  Journey::RunFrames(8);  // a pause has ended by then
  if (!ToolboxWnd::IsShowing()) return;
  struct Standstill {
    Standstill() { TimeController::PauseTime(); }
    ~Standstill() { TimeController::ResumeTime(); }
  } standstill;
  Journey::RunFrames(30);  // what flies to the player has arrived

  Tally before = CountItems(), afterCrafting = before;
  Subscription crafting;
  if (CraftWnd* craft = HUD::Instance()->Toolbox().Craft()) {
    crafting = craft->CraftButtonClicked.Subscribe([&](const Recipe& recipe) {
      afterCrafting[recipe.result.id] += recipe.result.count;
      for (const Portion& portion : recipe.Components()) afterCrafting[portion.id] -= portion.count;
      std::erase_if(afterCrafting, [](const auto& entry) { return entry.second == 0; });
    });
  }
  bool hasLootFallen = false;  // a dying creature does not wait for the clock
  const Subscription loot = Mob::Killed().Subscribe([&](const Mob&) { hasLootFallen = true; });
  PressAnyControl();
  if (hasLootFallen) return;
  ++countedPresses;
  Tally after = CountItems();
  if (after == before || after == afterCrafting) return;  // a result may find no room
  std::string changes;
  for (int id = 0; id < 256; ++id) {
    if (before[id] != after[id]) changes += fmt::format(" item {}: {} -> {};", id, before[id], after[id]);
  }
  throw InvalidOperationError("A press has made or lost items:" + changes);
}

const Journey::Steps kSteps([] {
  Journey::AddStep("let the disk fail", [](Words&) { SetDiskFailing(true); });
  Journey::AddStep("let the disk work", [](Words&) { SetDiskFailing(false); });
  Journey::AddStep("damage the world", DamageTheWorld);
  Journey::AddStep("sleep in", SleepUntilWoken);
  Journey::AddStep("press anything", PressAnything);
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
  Journey::AddStep("deliver", [](Words& words) {
    const Item& item = NextItem(words);
    Account::Instance().OnResourcePurchased(ItemStack(item, uint8_t(words.NextInt())));
    Journey::RunFrames(1);
  });

  Journey::AddValue("counted presses", [](Words&) { return countedPresses; });
  Journey::AddValue("nights slept", [](Words&) { return nightsSlept; });
  Journey::AddValue("flying arrows", [](Words&) {
    const auto isArrow = [](const SceneObject* root) { return root->Name() == "Arrow"; };
    return std::count_if(Scenes::Roots().begin(), Scenes::Roots().end(), isArrow);
  });
  Journey::AddValue("ticks", [](Words&) { return Playing().Clock().Ticks(); });
  Journey::AddValue("clock runs", [](Words&) { return !Playing().Clock().IsPaused(); });
  Journey::AddValue("has control", [](Words&) { return Playing().Input().IsInputEnabled(); });
  Journey::AddValue("resurrections", [](Words&) { return Account::Instance().Resurrections(); });
  Journey::AddValue("is in a world", [](Words&) { return Scenes::Find("Game") != nullptr; });
  Journey::AddValue("has world", [](Words& words) {
    const std::vector<SavedGame> games = GetSavedGames();
    const std::string name = words.Next();
    return std::any_of(games.begin(), games.end(), [&](const SavedGame& game) { return game.GameName() == name; });
  });

  Sweep::Add("SaveFailedWnd", [] { Window::Make<SaveFailedWnd>().Ask(Term("Constants.Errors.DiskFull")); });
});

}  // namespace
