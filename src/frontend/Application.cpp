/*
 * Brings the program up in a fixed order and then picks its first scene. StartApplication settles
 * and locks the data folder before it loads settings or starts the engine, core and services, and
 * registers the scene builders last. LoadFirstScene relies on those names being registered, so it
 * must come second.
 */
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
#include "frontend/MainApplication.h"
#include "frontend/menu/BuildMenu.h"
#include "frontend/worlds/ConvertMap.h"
#include "game/BuildGame.h"
#include "game/Game.h"
#include "game/GameSceneLoader.h"
#include "game/MemoryController.h"
#include "services/Services.h"
#include "store/StoreService.h"

static void RegisterScenes() {
  namespace Names = Constants::Scenes;
  Scenes::Register(std::string(Names::MainApplication), BuildMainApplication);
  Scenes::Register(std::string(Names::Menu), BuildMenu);
  Scenes::Register(std::string(Names::Empty), BuildEmptyScene);
  Scenes::Register(std::string(Names::Game), BuildGame);
  Scenes::Register(std::string(Names::EmptyConvertMap), [] { Scenes::LoadInAddition(Names::ConvertMap); });
  Scenes::Register(std::string(Names::ConvertMap), BuildConvertMap);
}

void StartApplication(const CommandLine& options, const Engine::Options& engine, PlatformServices platform) {
  if (!options.data.empty()) Folders::SetPersistent(options.data);
  // Static, so the folder stays locked after this function returns; filled only here, since the
  // folder must be chosen first.
  static std::optional<DataFolderLock> lock;
  lock.emplace(Folders::Persistent());
  NeededAsset::SetMissingListener(ExitCode::FailAtOnce);
  OnlineSettings::Load(options.online);
  Engine::Start(engine);
  InitCore();
  StartServices(std::move(platform));
  MemoryController::Instance();
  Game::NewWorldSeed = options.seed;
  // Without a seed the generator is left as it is, so chance differs from one start to the next.
  if (options.seed) Random::SetSeed(static_cast<uint64_t>(*options.seed));
  RegisterScenes();
}

void LoadFirstScene(const CommandLine& options) {
  const bool skipsMenu = !options.world.empty();
  if (skipsMenu) {
    StoreService::Instance().Init();
    ChooseWorld(options.world, options.game, options.map);
  }
  const std::string_view usual = skipsMenu ? Constants::Scenes::Empty : Constants::Scenes::MainApplication;
  // A scene from the command line wins over both usual ones, though a world named beside it has
  // still been chosen above.
  Scenes::Load(options.scene.empty() ? usual : options.scene);
}
