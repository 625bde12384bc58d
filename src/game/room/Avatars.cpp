#include "game/room/Avatars.h"

#include "net/Multiplayer.h"

void Avatars::OnCreated() {
  constexpr uint32_t kMostKept = 40;
  const auto make = [this](SceneObject& parent) -> Enemy& {
    return SceneObject::Create("Enemy", &parent).Add<Enemy>(_viewer);
  };
  _pool.emplace(make, Object(), 0, kMostKept);

  Listen(_session.PlayersListReceived, [this](const std::vector<PlayerInfo>&) { RefreshEnemies(); });
  Listen(_session.PlayerJoinedRoom, [this](const PlayerInfo& info) { AddEnemy(info); });
  Listen(_session.PlayerLeftRoom, [this](int playerId) { RemoveEnemy(playerId); });
  Listen(_session.PlayerInfoUpdated, [this](const PlayerInfo& info) {
    if (Enemy* enemy = Find(info.id)) enemy->UpdateInfo(info);
  });
  Listen(_session.EnemyMoved, [this](const MultiplayerCamera& camera) {
    if (Enemy* enemy = Find(camera.playerId)) enemy->MoveTo(camera);
  });
  Listen(_session.EnemyActioned, [this](const PlayerAction& action) {
    if (Enemy* enemy = Find(action.playerId)) enemy->Action(action.action);
  });
  RefreshEnemies();
}

Enemy* Avatars::Find(int playerId) const {
  const auto found = _enemies.find(playerId);
  return found == _enemies.end() ? nullptr : found->second;
}

void Avatars::RefreshEnemies() {
  for (const auto& [id, info] : _session.Enemies()) {
    Enemy* enemy = Find(id);
    enemy ? enemy->SetInfo(info) : AddEnemy(info);
  }
}

void Avatars::AddEnemy(const PlayerInfo& info) {
  if (Find(info.id)) return;
  Enemy& enemy = _pool->Get();
  _enemies[info.id] = &enemy;
  enemy.SetInfo(info);
}

void Avatars::RemoveEnemy(int playerId) {
  Enemy* enemy = Find(playerId);
  if (!enemy) return;
  Left.Raise(enemy->Info());
  _enemies.erase(playerId);
  _pool->Put(*enemy);
}
