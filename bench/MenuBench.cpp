// From the program's start to a menu that answers: 0.5 s, whatever the network does. A list of 200 worlds opens within
// 100 ms. The server never answers; the first picture is drawn in software.
#include <benchmark/benchmark.h>

#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "engine/scene/Scenes.h"
#include "frontend/Application.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/worlds/PremadeMaps.h"
#include "frontend/worlds/SinglePlayerWnd.h"
#include "standins/StandIns.h"
#include "support/ScriptedPeer.h"
#include "support/TemporaryFolder.h"

namespace {

class Program {
 public:
  Program() {
    const CommandLine options{.data = _folder.Path(),
                              .online = {"web=http://127.0.0.1:" + std::to_string(_silent.Port())}};
    StartApplication(options, {.output = Graphics::Output::Memory, .isSimulated = true}, StandIns());
    OptionsStorage::EulaAccepted.Set(true);
    LoadFirstScene(options);
    while (!Scenes::FindOnly<MainMenu>()) Engine::RunFrame();
    Graphics::Picture();
  }
  ~Program() { Engine::Stop(); }

 private:
  TemporaryFolder _folder;
  ScriptedListener _silent;
};

void StartToMenu(benchmark::State& state) {
  std::optional<Program> program;
  for (auto _ : state) program.emplace();
}
BENCHMARK(StartToMenu)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();  // only the first start is cold

void MakeWorlds(int count) {
  Globals::GameType = GameType::Creative;
  SavedGame first(Constants::SavePathMap("World"), "World");
  PremadeMaps::CopyTo(first, 1);
  Graphics::SavePicture(first.Screenshot());
  for (int i = 1; i < count; i++) {
    const SavedGame game(Constants::SavePathMap("World " + std::to_string(i)), "");
    std::filesystem::create_directories(game.RegionDirectory());
    std::filesystem::copy(first.LevelFile(), game.LevelFile());
    std::filesystem::create_hard_link(first.Screenshot(), game.Screenshot());
  }
}

// Without the drawing.
void OpeningAListOf200Worlds(benchmark::State& state) {
  const Program program;
  MakeWorlds(200);
  for (auto _ : state) {
    SinglePlayerWnd& worlds = Window::Make<SinglePlayerWnd>();
    worlds.Show();
    Engine::RunFrame();
    state.PauseTiming();
    worlds.Object().Destroy();
    Engine::RunFrame();
    state.ResumeTiming();
  }
}
BENCHMARK(OpeningAListOf200Worlds)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

}  // namespace
