// What the HUD costs the main thread in a steady frame, without the graphics driver: it should stay below 0.2 ms.
// Beside it stands the same scene with the HUD hidden.
#include <benchmark/benchmark.h>

#include "core/TimeController.h"
#include "core/settings/OptionsStorage.h"
#include "engine/interface/InterfaceDrawing.h"
#include "engine/interface/WidgetPainter.h"
#include "hud/HUD.h"
#include "hud/chat/OnScreenMessagesScrollableWnd.h"
#include "player/FingerGesturesWrapper.h"
#include "player/Player.h"
#include "player/PlayerInput.h"
#include "support/Screen.h"
#include "world/Map.h"
#include "world/items/ItemSet.h"

namespace {

size_t Frame() {
  Screen::RunFrames();
  return InterfaceDrawing::Collect().BatchCount();
}

// Survival with a full hot bar and the compass.
void Time(benchmark::State& state, bool isShown, int chatLines) {
  Map map;
  const Screen screen;
  TimeController clock;
  map.Init(Bounds2i({0, 0}, 1), Bounds2i::Infinite, 0);
  OptionsStorage::ShowCompass.Hold(true);
  Player& player = Player::Make();
  player.Restore({});
  for (uint8_t id = 1; id <= 5; id++) {
    for (int i = 0; i < 2; i++) {
      ItemStack stack(ItemSet::Get(id), 64);
      player.Inventory().AddItemStackToInventory(stack);
    }
  }
  auto& gestures = SceneObject::Create("Gestures").Add<FingerGesturesWrapper>();
  HUD& hud = HUD::Make(player, SceneObject::Create("Input").Add<PlayerInput>(player, gestures), gestures);
  hud.Init();
  hud.Fading(false, 0.1f);
  hud.SetEnabled(true);
  for (int i = 0; i < chatLines; i++) hud.ChatWnd().Add("Wilhelmina: who has built this tower?");
  if (!isShown) hud.Hide();
  Screen::RunFrames(30);
  for (auto _ : state) Frame();
  state.counters["draw calls"] = double(Frame());
}

BENCHMARK_CAPTURE(Time, WithoutHud, false, 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Time, SteadyHud, true, 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Time, SteadyHudWithAFullChat, true, 128)->Unit(benchmark::kMicrosecond);

}  // namespace
