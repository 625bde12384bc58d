// The chat of a room: shows and remembers the lines that arrive, and sends those that the player types.
#pragma once

#include <string>

#include "engine/scene/Component.h"

class HUD;
class Multiplayer;
class PlayState;

class RoomChat : public Component {
 public:
  RoomChat(HUD& hud, PlayState& playState, Multiplayer& session)
      : _hud(hud), _playState(playState), _session(session) {}

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void ShowChatMessage(const std::string& message, bool isSystemMessage);
  Routine TypeLine();
  void Say(const std::string& text);

  HUD& _hud;
  PlayState& _playState;
  Multiplayer& _session;
  RoutineHandle _typing;
};
