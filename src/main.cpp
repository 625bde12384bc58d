// The game, as players get it.

#include "core/settings/Constants.h"
#include "engine/Errors.h"
#include "engine/scene/Scenes.h"
#include "frontend/Application.h"
#include "game/Game.h"
#include "standins/StandIns.h"

// Until there is a menu, the command line says which world to play, and leaving it ends the program.
static int Play(const CommandLine& options) {
  if (!options.journey.empty()) throw ArgumentError("--journey", "Journeys are played by tarnwick-journey");
  StartApplication(options, {}, StandIns());
  Scenes::Register(std::string(Constants::Scenes::MainApplication), [] { Engine::Quit(); });
  ChooseWorld(options.world, options.game, options.map);
  Scenes::Load(options.scene.empty() ? Constants::Scenes::Empty : options.scene);
  Engine::Run();
  Engine::Stop();
  return 0;
}

int main(int count, char** words) {
  return RunWithCommandLine(count, words, Play);
}
