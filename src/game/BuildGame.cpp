#include "game/BuildGame.h"

#include "core/ScriptHost.h"
#include "core/ThreadProcessor.h"
#include "engine/scene/SceneObject.h"
#include "game/Game.h"
#include "hud/HUD.h"
#include "player/FingerGesturesWrapper.h"

void BuildGame() {
  SceneObject& object = SceneObject::Create("Game");
  object.Add<ScriptHost>();
  object.Add<ThreadProcessor>();
  Game& game = object.Add<Game>();
  HUD& hud = HUD::Make(game.Player(), game.Input(), *object.Find<FingerGesturesWrapper>());
  hud.Listen(game.Started, [&hud] {
    hud.Init();
    hud.Fading(false, .1f);
    hud.SetEnabled(true);
  });
}
