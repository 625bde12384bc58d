/*
 * Builds a single loader object, which adds the game scene when it starts and stays until Destroy
 * is called.
 */
#include "game/GameSceneLoader.h"

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "engine/scene/Scenes.h"

void BuildEmptyScene() {
  SceneObject::Create("GameSceneLoader").Add<GameSceneLoader>();
}

GameSceneLoader::GameSceneLoader() {
  // OnCreated sets _instance after the constructor, so one found here belongs to an earlier
  // loader.
  if (_instance) throw InvalidOperationError("GameSceneLoader");
}

void GameSceneLoader::OnStarted() {
  Scenes::LoadInAddition(Constants::Scenes::Game);
}

void GameSceneLoader::Destroy() {
  if (!_instance) return SLogger::LogException(InvalidOperationError("Missing GameSceneLoader object"));
  _instance->Object().Destroy();
}
