// What the toolbox costs the main thread, without the graphics driver: each with the layout and the vertices of the
// frame that shows it. The list of recipes should refresh within 1 ms, and a pick-up cost little more than a steady
// hot bar.
#include <benchmark/benchmark.h>

#include "engine/interface/InterfaceDrawing.h"
#include "engine/interface/WidgetPainter.h"
#include "hud/toolbox/Toolbox.h"
#include "support/Carrier.h"
#include "support/Screen.h"
#include "world/items/ItemSet.h"

namespace {

using Type = Toolbox::WindowType;

template <typename Step>
void Time(benchmark::State& state, GameType game, Type window, Step step) {
  Carrier player(game);
  const Screen screen;
  InventoryPlayer& inventory = player.Inventory();
  for (const Recipe* recipe : CraftingFactory::AllRecipes()) {
    ItemStack stack(ItemSet::Get(recipe->ingredients[0].id), 30);
    if (game == GameType::Survival) inventory.AddItemStackToInventory(stack);
  }
  Toolbox& toolbox = *Ui(Interface::Root()).Layers("Toolbox").Add<Toolbox>(inventory);
  toolbox.Init();
  toolbox.Reposition(800, 300);
  toolbox.ShowToolboxWindow(window);
  if (window == Type::Craft) toolbox.Craft()->SetRecipesList(CraftingFactory::AllRecipes());
  Screen::RunFrames(10);

  int count = 0;
  for (auto _ : state) {
    step(toolbox, inventory, count++);
    Interface::Layout();
    state.counters["draw calls"] = double(InterfaceDrawing::Collect().BatchCount());
  }
}

void Rest(Toolbox&, InventoryPlayer&, int) {}

void ChangeACount(Toolbox&, InventoryPlayer& inventory, int count) {
  inventory.GetItem(0)->SetStackSize(uint8_t(2 + count % 60));
  inventory.CheckInventoryItems();
}

void SteadyHotBar(benchmark::State& state) {
  Time(state, GameType::Survival, Type::None, Rest);
}
BENCHMARK(SteadyHotBar)->Unit(benchmark::kMicrosecond);

void PickingUp(benchmark::State& state) {
  Time(state, GameType::Survival, Type::None, ChangeACount);
}
BENCHMARK(PickingUp)->Unit(benchmark::kMicrosecond);

void RefreshingTheRecipes(benchmark::State& state) {
  Time(state, GameType::Survival, Type::Craft, ChangeACount);
}
BENCHMARK(RefreshingTheRecipes)->Unit(benchmark::kMicrosecond);

void ListingTheRecipesAnew(benchmark::State& state) {
  Time(state, GameType::Survival, Type::Craft,
       [](Toolbox& toolbox, InventoryPlayer&, int) { toolbox.Craft()->SetRecipesList(CraftingFactory::AllRecipes()); });
}
BENCHMARK(ListingTheRecipesAnew)->Unit(benchmark::kMicrosecond);

void SteadyCreativePalette(benchmark::State& state) {
  Time(state, GameType::Creative, Type::Inventory, Rest);
}
BENCHMARK(SteadyCreativePalette)->Unit(benchmark::kMicrosecond);

}  // namespace
