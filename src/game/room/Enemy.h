// The avatar of another player of the room: a person in that player's skin under a name, who glides to each place that
// the server tells. Its object stands at the player's eyes.
//
//   enemy.SetInfo(player);
//   enemy.MoveTo(camera);
//   enemy.Action(ActionType::Click);
#pragma once

#include <array>
#include <string>

#include "core/containers/PoolBase.h"
#include "engine/scene/Component.h"
#include "net/wire/Records.h"

class PersonModel;
class WorldText;

class Enemy : public Component, public IPoolable {
 public:
  // The name turns to the viewer.
  explicit Enemy(SceneObject& viewer) : _viewer(viewer) {}

  const PlayerInfo& Info() const { return _info; }
  // Both dress it, name it, and put it in its place at once.
  void SetInfo(const PlayerInfo& info);
  void UpdateInfo(const PlayerInfo& info);  // takes name and skin only

  void ShowName();  // masked while the player is muted
  const WorldText& NickName() const { return *_nickName; }
  PersonModel& Person() const { return *_person; }

  // Glides there, in about the time that moves take to come. It jumps when that would be too fast.
  void MoveTo(const MultiplayerCamera& camera);
  void Action(ActionType action);

  void OnGetFromPool() override;
  void OnPutToPool() override;
  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  // How long a move is expected to take, from the times between the last ones.
  class Pace {
   public:
    float MoveTime() const { return _moveTime; }
    void OnGlide();
    void OnJump() { _moveTime += 0.1f; }

   private:
    std::array<float, 16> _intervals{};  // a ring
    size_t _count = 0;
    float _average = 0.2f, _moveTime = 0;
    double _lastMoveTime = 0;
  };

  void Init();
  bool TurnAndCheckPlace();
  void Jump();
  void StandStill();
  void TakeLight();

  Handle<SceneObject> _viewer;
  PersonModel* _person = nullptr;  // these two are on children
  WorldText* _nickName = nullptr;
  PlayerInfo _info;
  Pace _pace;
  float _speed = 0;  // blocks a second; 0 while it stands
};
