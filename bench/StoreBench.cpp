// What the store costs the main thread. A frame with a pack of 24 live figures should stay below 1 ms besides the
// graphics driver's own time, and showing another pack, picture and all, within one frame.
#include <benchmark/benchmark.h>

#include "core/Core.h"
#include "engine/Engine.h"
#include "engine/interface/InterfaceDrawing.h"
#include "engine/interface/WidgetPainter.h"
#include "engine/platform/Folders.h"
#include "services/Services.h"
#include "skins/SkinPackSet.h"
#include "support/ScriptedServices.h"
#include "support/TemporaryFolder.h"
#include "windows/store/SkinListWnd.h"
#include "windows/store/SkinPackDropDownMenu.h"

namespace {

// The real list of skins, at a locked pack of 24.
class OpenSkinList {
 public:
  OpenSkinList() {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    InitCore();
    StartServices(_phone.All());
    StoreService::Instance().Init();
    SkinListWnd& window = Window::Make<SkinListWnd>();
    window.Show("christmas", false);
    packs = window.Object().FindInChildren<SkinPackDropDownMenu>();
    while (!packs->SelectedItem()) Engine::RunFrame();
  }
  ~OpenSkinList() { Engine::Stop(); }

  SkinPackDropDownMenu* packs;

 private:
  TemporaryFolder _folder;
  ScriptedServices _phone;
};

// All but the driver's part.
size_t Frame() {
  Engine::RunFrame();
  return InterfaceDrawing::Collect().BatchCount();
}

void FrameOfTheSkinList(benchmark::State& state) {
  const OpenSkinList list;
  for (auto _ : state) Frame();
  state.counters["draw calls"] = double(Frame());
}
BENCHMARK(FrameOfTheSkinList)->Unit(benchmark::kMicrosecond);

// With 1, the pack's picture is read as well, as when it is first shown.
void FrameThatChangesThePack(benchmark::State& state) {
  const OpenSkinList list;
  int turn = 0;
  for (auto _ : state) {
    if (state.range(0)) benchmark::DoNotOptimize(SkinPack("medieval", {}).Atlas().get());
    list.packs->SetSelectedItem(turn++ % 2 ? "christmas" : "medieval");
    Frame();
  }
}
BENCHMARK(FrameThatChangesThePack)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void ParseThePriceList(benchmark::State& state) {
  const Bytes text = Folders::ReadAsset("purchases.txt");
  for (auto _ : state) StoreItemSet().ParseItems({reinterpret_cast<const char*>(text.data()), text.size()});
}
BENCHMARK(ParseThePriceList)->Unit(benchmark::kMicrosecond);

}  // namespace
