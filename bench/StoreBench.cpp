// What the store costs the main thread. A frame with a pack of 24 live figures should stay below 1 ms besides the
// graphics driver's own time, and showing another pack, picture and all, within one frame.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/interface/Interface.h"
#include "engine/platform/Folders.h"
#include "engine/scene/SceneObject.h"
#include "skins/SkinPackSet.h"
#include "store/items/StoreItemSet.h"
#include "windows/base/PlayerIcon.h"

namespace {

SceneObject& ShowPack(int pack) {
  SceneObject& grid = SceneObject::Create("Skins", &Interface::Root());
  for (int skin = 0; skin < 24; ++skin) {
    SceneObject& tile = SceneObject::Create("Skin", &grid);
    tile.SetLocalPosition({skin % 8 * 150 - 525, 220 - skin / 8 * 220, 0});
    tile.Add<PlayerIcon>(Vector2{140, 200}).Init(skin, pack, true);
  }
  return grid;
}

void FrameWithTwentyFourFigures(benchmark::State& state) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  ShowPack(0);
  for (auto _ : state) Engine::RunFrame();
  Engine::Stop();
}
BENCHMARK(FrameWithTwentyFourFigures)->Unit(benchmark::kMicrosecond);

void FrameThatChangesThePack(benchmark::State& state) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  for (auto _ : state) {
    benchmark::DoNotOptimize(SkinPackSet().DefaultSkinPack().Atlas().get());  // as when a pack is first shown
    SceneObject& grid = ShowPack(0);
    Engine::RunFrame();
    grid.Destroy();
  }
  Engine::Stop();
}
BENCHMARK(FrameThatChangesThePack)->Unit(benchmark::kMicrosecond);

void ParseThePriceList(benchmark::State& state) {
  const Bytes text = Folders::ReadAsset("purchases.txt");
  for (auto _ : state) StoreItemSet().ParseItems({reinterpret_cast<const char*>(text.data()), text.size()});
}
BENCHMARK(ParseThePriceList)->Unit(benchmark::kMicrosecond);

}  // namespace
