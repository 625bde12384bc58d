// The game, as players get it.

#include "engine/Errors.h"
#include "frontend/Application.h"
#include "standins/StandIns.h"

static int Play(const CommandLine& options) {
  if (!options.journey.empty()) throw ArgumentError("--journey", "Journeys are played by tarnwick-journey");
  StartApplication(options, {}, StandIns());
  LoadFirstScene(options);
  Engine::Run();
  Engine::Stop();
  return 0;
}

int main(int count, char** words) {
  return RunWithCommandLine(count, words, Play);
}
