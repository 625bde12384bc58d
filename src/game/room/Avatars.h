// Keeps one avatar (an Enemy) for each other player of the room, and tells it what the session hears of that player.
//
//   Avatars& avatars = SceneObject::Create("Enemies").Add<Avatars>(session, *player.Head);
#pragma once

#include <map>
#include <optional>

#include "core/containers/SceneObjectPool.h"
#include "engine/scene/Component.h"
#include "game/room/Enemy.h"

class Multiplayer;

class Avatars : public Component {
 public:
  Avatars(Multiplayer& session, SceneObject& viewer) : _session(session), _viewer(viewer) {}

  const std::map<int, Enemy*>& Enemies() const { return _enemies; }  // by the player's id
  Enemy* Find(int playerId) const;

  // Brings them in line with the players that the session knows. Removes none.
  void RefreshEnemies();

  Event<const PlayerInfo&> Left;  // before the avatar goes

  void OnCreated() override;

 private:
  void AddEnemy(const PlayerInfo& info);
  void RemoveEnemy(int playerId);

  Multiplayer& _session;
  SceneObject& _viewer;
  std::optional<SceneObjectPool<Enemy>> _pool;
  std::map<int, Enemy*> _enemies;
};
