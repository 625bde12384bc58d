// The game, as players get it.

#include "core/settings/Constants.h"
#include "core/text/LanguageWrapper.h"
#include "engine/Errors.h"
#include "engine/ExitCode.h"
#include "engine/scene/Scenes.h"
#include "frontend/Application.h"
#include "game/Game.h"
#include "standins/StandIns.h"

// Until there is a menu, the command line says which world to play, and leaving it ends the program.
static int Play(const CommandLine& options) {
  if (!options.journey.empty()) throw ArgumentError("--journey", "Journeys are played by tarnwick-journey");
  StartApplication(options, {}, StandIns());
  Scenes::Register(std::string(Constants::Scenes::MainApplication), [] { Engine::Quit(); });
  const Subscription damaged =
      Game::WorldDamaged.Subscribe([] { ExitCode::Fail(LanguageWrapper::Get("Constants.Messages.WorldIsCorrupted")); });
  ChooseWorld(options.world, options.game, options.map);
  Scenes::Load(options.scene.empty() ? Constants::Scenes::Game : options.scene);
  Engine::Run();
  Engine::Stop();
  return 0;
}

int main(int count, char** words) {
  return RunWithCommandLine(count, words, Play);
}
