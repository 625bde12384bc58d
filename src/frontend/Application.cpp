#include "frontend/Application.h"

#include <optional>

#include "core/Core.h"
#include "core/settings/Constants.h"
#include "core/settings/OnlineSettings.h"
#include "engine/ExitCode.h"
#include "engine/Random.h"
#include "engine/platform/Folders.h"
#include "engine/platform/NeededAsset.h"
#include "engine/scene/Scenes.h"
#include "frontend/DataFolderLock.h"
#include "game/BuildGame.h"
#include "game/Game.h"
#include "game/GameSceneLoader.h"
#include "game/MemoryController.h"
#include "services/Services.h"

void StartApplication(const CommandLine& options, const Engine::Options& engine, PlatformServices platform) {
  if (!options.data.empty()) Folders::SetPersistent(options.data);
  static std::optional<DataFolderLock> lock;
  lock.emplace(Folders::Persistent());
  NeededAsset::SetMissingListener(ExitCode::FailAtOnce);
  OnlineSettings::Load(options.online);
  Engine::Start(engine);
  InitCore();
  StartServices(std::move(platform));
  MemoryController::Instance();
  Game::NewWorldSeed = options.seed;
  if (options.seed) Random::SetSeed(static_cast<uint64_t>(*options.seed));
  Scenes::Register(std::string(Constants::Scenes::Empty), BuildEmptyScene);
  Scenes::Register(std::string(Constants::Scenes::Game), BuildGame);
}
