#include "game/BuildGame.h"

#include "core/ScriptHost.h"
#include "core/ThreadProcessor.h"
#include "engine/scene/SceneObject.h"
#include "game/Game.h"
#include "game/PlainHud.h"

void BuildGame() {
  SceneObject& object = SceneObject::Create("Game");
  object.Add<ScriptHost>();
  object.Add<ThreadProcessor>();
  Game& game = object.Add<Game>();
  if (game.IsOpen()) SceneObject::Create("Hud").Add<PlainHud>(game);
}
