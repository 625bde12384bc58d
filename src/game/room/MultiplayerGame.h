// Ties a world that is played to its room: tells the server how the player moves and acts, and shows its pop-ups.
// Blocks are in SharedBlocks, the other players in Avatars, the chat in RoomChat.
//
//   if (Globals::IsMultiplayerMode) object.Add<MultiplayerGame>(game, hud, playState, Multiplayer::Instance());
//
// The session has joined the room before; the player appears in it once the land is built. With this component the
// connection ends.
#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "game/room/SharedBlocks.h"

class Avatars;
class Game;
class HUD;
class Multiplayer;
class PlayState;

class MultiplayerGame : public Component {
 public:
  MultiplayerGame(Game& game, HUD& hud, PlayState& playState, Multiplayer& session);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void MakeAvatars();
  void EnterRoom();
  void LeaveWalls();
  void DestroyEnemies();  // before the world's screenshot is taken
  void ShareActions();
  void Perform(ActionType action);
  Routine ShowPopup(std::string text);

  Game& _game;
  HUD& _hud;
  PlayState& _playState;
  Multiplayer& _session;
  SharedBlocks _blocks;
  Handle<Avatars> _avatars;

  bool _isMoveDue = false;                    // whether the pose changes or not
  std::optional<double> _unacknowledgedMove;  // when it was sent, in frame time
};
