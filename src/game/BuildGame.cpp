#include "game/BuildGame.h"

#include "core/ScriptHost.h"
#include "core/ThreadProcessor.h"
#include "engine/scene/SceneObject.h"
#include "game/ChatCommands.h"
#include "game/Game.h"
#include "game/GameActions.h"
#include "game/GameKeys.h"
#include "game/HudBindings.h"
#include "game/PlayState.h"
#include "game/flows/BackKey.h"
#include "game/flows/BlockWindows.h"
#include "game/flows/Death.h"
#include "game/flows/Leaving.h"
#include "game/flows/Loading.h"
#include "game/flows/PauseMenu.h"
#include "game/flows/Shopping.h"
#include "game/flows/Sleep.h"
#include "game/room/MultiplayerGame.h"
#include "hud/HUD.h"
#include "net/Multiplayer.h"

void BuildGame() {
  SceneObject& object = SceneObject::Create("Game");
  object.Add<ScriptHost>();
  object.Add<ThreadProcessor>();
  Game& game = object.Add<Game>();
  object.Add<Loading>(game);
  if (!game.IsOpen()) return;

  HUD& hud = HUD::Make(game.Player(), game.Input(), game.Gestures());
  auto& playState = object.Add<PlayState>(game, hud);
  auto& actions = object.Add<GameActions>(game.Map(), game.Player(), game.Input(), game.Hand(), game.Cursor());
  actions.IsReadOnly = game.IsReadOnly();
  object.Add<GameKeys>(game.Input(), actions, hud);
  if (Globals::IsSurvival()) object.Add<ChatCommands>(game, hud, playState);
  object.Add<HudBindings>(game, hud, actions);

  auto& leaving = object.Add<Leaving>(game, hud, playState);
  auto& sleep = object.Add<Sleep>(game, hud, playState);
  object.Add<BlockWindows>(game, hud, playState);
  object.Add<Shopping>(game, hud, playState);
  auto& pauseMenu = object.Add<PauseMenu>(hud, playState, leaving);
  if (Globals::IsSurvival()) object.Add<Death>(game, hud, playState, leaving);
  object.Add<BackKey>(playState, sleep, pauseMenu);
  if (Globals::IsMultiplayerMode) object.Add<MultiplayerGame>(game, hud, playState, Multiplayer::Instance());
}
