// Pressing whatever is on the screen.

#include "driver/AnythingSteps.h"

#include <map>

#include "driver/GameSteps.h"
#include "driver/WindowSteps.h"
#include "engine/Random.h"
#include "engine/platform/Input.h"
#include "entities/mobs/Mob.h"
#include "entities/things/DroppableItem.h"
#include "game/Game.h"
#include "hud/HUD.h"
#include "hud/toolbox/Toolbox.h"
#include "player/Player.h"
#include "world/blocks/TileEntity.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

// ---- Counting ----

using Tally = std::map<int, int>;  // by item

// What the player carries and wears, and all that is kept or lies in these chunks.
Tally CountItems(const std::vector<ChunkPtr>& land) {
  Tally tally;
  const auto count = [&](std::span<const SharedStack> stacks) {
    for (const SharedStack& stack : stacks) {
      if (stack) tally[stack->ItemId()] += stack->StackSize();
    }
  };
  count(ThePlayer().Inventory().Contents());
  count(ThePlayer().Inventory().ArmorContents());
  for (const ChunkPtr& chunk : land) {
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

// ---- Choosing ----

// What is not under the shade of another window. Slots that hold something are likelier than all those that are empty.
std::vector<SceneObject*> Candidates() {
  const Window* top = Window::Top();
  std::vector<SceneObject*> controls;
  for (SceneObject* root : {&Interface::Root(), &Interface::LastingRoot()}) {
    for (Touchable* touchable : root->FindAllInChildren<Touchable>()) {
      if (!touchable->IsActive() || !touchable->IsUsable()) continue;
      if (top && top->GetRole() == Window::Role::Modal && touchable->Object().FindInParents<Window>() != top) continue;
      const ToolBtn* slot = touchable->Object().Find<ToolBtn>();
      controls.insert(controls.end(), !slot ? 4 : slot->Stack() ? 8 : 1, &touchable->Object());
    }
  }
  return controls;
}

// The rows of a list, which are numbered, count as one.
int& TimesChosen(const SceneObject& control) {
  static std::map<std::string, int> times;
  std::string path = PathOf(control);
  std::erase_if(path, [](char character) { return character >= '0' && character <= '9'; });
  return times[path];
}

// Outside the toolbox the less worn of two, so that the few buttons beside a long list get their turn.
std::string lastChosen;
SceneObject& ChooseControl() {
  const std::vector<SceneObject*> controls = Candidates();
  if (controls.empty()) throw NotPossibleError("There is nothing to press");
  const auto any = [&] { return controls[size_t(Random::Int(0, int(controls.size())))]; };
  SceneObject* chosen = any();
  if (!ToolboxWnd::IsShowing()) {
    SceneObject* other = any();
    if (TimesChosen(*other) < TimesChosen(*chosen)) chosen = other;
  }
  ++TimesChosen(*chosen);
  lastChosen = PathOf(*chosen);
  return *chosen;
}

// ---- Pressing ----

void PressAnyControl() {
  SceneObject& control = ChooseControl();
  TouchWidget(control, Random::Int(0, 4) == 0 ? Random::Int(20, 140) : 2);
}

// While a window of the toolbox is open the world stands still for it, and only a recipe may change the count.
int countedPresses = 0;
void PressAnything(Words&) {
  if (!ToolboxWnd::IsShowing() || Window::Top()->GetRole() == Window::Role::Modal) return PressAnyControl();
  Journey::RunFrames(8);  // a pause has ended by then
  if (!ToolboxWnd::IsShowing()) return;
  struct Standstill {
    Standstill() { TimeController::PauseTime(); }
    ~Standstill() { TimeController::ResumeTime(); }
  } standstill;
  const std::vector<ChunkPtr> land = TheMap().Chunks();  // more may come at any time
  Journey::RunFrames(30);  // what flies to the player has arrived, and what lies in the land has come to life

  Tally before = CountItems(land), afterCrafting = before;
  Subscription crafting;
  if (CraftWnd* craft = HUD::Instance()->Toolbox().Craft()) {
    crafting = craft->CraftButtonClicked.Subscribe([&](const Recipe& recipe) {
      afterCrafting[recipe.result.id] += recipe.result.count;
      for (const Portion& portion : recipe.Components()) afterCrafting[portion.id] -= portion.count;
      std::erase_if(afterCrafting, [](const auto& entry) { return entry.second == 0; });
    });
  }
  // Neither a dying creature waits for the clock nor land that leaves the window, with what lies there.
  bool isDisturbed = false;
  const Subscription loot = Mob::Killed().Subscribe([&](const Mob&) { isDisturbed = true; });
  const Subscription leaving = TheMap().ChunkLeft.Subscribe([&](const ChunkPtr&) { isDisturbed = true; });
  PressAnyControl();
  if (isDisturbed) return;
  ++countedPresses;
  Tally after = CountItems(land);
  if (after == before || after == afterCrafting) return;  // a result may find no room
  std::string changes;
  for (int id = 0; id < 256; ++id) {
    if (before[id] != after[id]) changes += fmt::format(" item {}: {} -> {};", id, before[id], after[id]);
  }
  throw InvalidOperationError("A press has made or lost items:" + changes);
}

std::map<int, Vector2> restingAt;  // by finger

const Journey::Steps kSteps([] {
  Journey::AddStep("press anything", PressAnything);
  Journey::AddStep("rest finger", [](Words& words) {
    const int finger = words.NextInt();
    if (!words.Take("on")) throw ArgumentError("words", "Expected \"rest finger 1 on WIDGET\"");
    restingAt[finger] = Reach(words.Take("anything") ? ChooseControl() : NextWidget(words));
    Input::SimulateTouchDown(finger, restingAt[finger]);
  });
  Journey::AddStep("lift finger", [](Words& words) {
    const int finger = words.NextInt();
    Input::SimulateTouchUp(finger, restingAt[finger]);
  });
  Journey::AddValue("counted presses", [](Words&) { return countedPresses; });
});

}  // namespace

std::string TakeLastChosenControl() {
  return std::exchange(lastChosen, "");
}
