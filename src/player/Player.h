// The player at the controls: one object of the game's scene, with a camera for a head.
//
//   Player& player = Player::Make();
//   player.Restore(state);                                // as it was stored, or new
//   player.Look(FromEuler({pitch, yaw, 0}));
//   player.SetStrafingAndForward(1, 0);                   // ahead
//   storage.Save(player.State(), clock.Ticks());
//
// The game turns touches and buttons into these calls.
#pragma once

#include "engine/Event.h"
#include "engine/Handle.h"
#include "entities/mobs/Mount.h"
#include "player/PlayerEntity.h"

class Camera;
class Map;

class Player : public PlayerEntity {
 public:
  // With its body and its head, as yet disabled: where it stands may not be loaded.
  static Player& Make();
  static Player* Instance();  // none in the menu

  // ---- Its state, as it is stored ----
  void Restore(const PlayerState& state);
  PlayerState State() const;

  // ---- The hand ----
  void SetCurrentItem(SharedStack stack) override;  // none for the bare hand
  void SetCurrentItem(int hotBarIndex);             // the same for a slot; any other number is the bare hand
  bool IsWalking() const { return _isWalking; }
  Event<> AnimationsStopped;  // it died
  Event<uint8_t> Stepped;     // on a block of that id: whoever makes the sound listens

  // ---- Looking ----
  ::Camera& Camera() const;
  Quaternion HeadRotation() const;
  void Look(Quaternion rotation);
  float Yaw() const override;  // degrees, 0 to 360
  Quaternion Facing() const override;
  float GetCurrentRotation() const;  // the same in radians, in steps of 0.01
  CardinalDirections GetPlayerDirection() const override;
  Vector2i FaceDirection() const;  // the same as an offset between columns

  // ---- Moving ----
  void SetStrafingAndForward(float ahead, float left) override;  // -1 to 1
  void Crouch() { IsSneaking = true; }
  void CrouchReleased() { IsSneaking = false; }
  void JumpReleased() { IsJumping = false; }
  void MoveDownReleased() { IsMoveDown = false; }
  using PlayerEntity::SetPosition;
  void SetPosition(Vector3i block) { SetPosition(Vector3i::Map2ScenePosition(block)); }

  // ---- Fighting ----
  // Once a second; a miss costs as much as a hit.
  void AttackTarget(SceneEntity& target);
  bool IsPlayingBowAnimation = false;  // draws the bow; the game sets it. No digging and no eating meanwhile

  // ---- Riding ----
  // A saddled horse goes where the player steers it; another one carries him where it likes.
  void StartRiding(Mount& horse);
  void DismountRidingEntity();
  bool IsRidingHorse() const { return _isRiding; }
  bool IsControlHorse() const { return _isSteering; }

  // ---- Coming back after death ----
  // A free place near the bed, or near the start of the world. Its land must be loaded.
  Vector3i GetRespawnPosition() const;
  // There, with a new life.
  void RestorePlayerPosition(Vector3i block);

  // ---- For rooms ----
  // The pose to send: true when it has changed enough since the last time.
  bool GetCurrentPositionAndRotation(Vector3& position, float& yaw);

  bool DamageEntity(int damage, Entity* source) override;
  void Fall(float distance) override;
  void Die() override;
  void MapPositionChanged() override;
  // It does not come and go with its section, since the view follows it; a chunk that goes only loses it.
  void Enable() override {}
  void Disable() override {}
  void Dispose() override { LeaveChunk(); }

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void Step();
  void PlaceHead();
  void StandBeside(const SceneEntity& horse);
  void LetHorseWalk();

  bool _isWalking = false;
  bool _isRiding = false, _isSteering = false;
  Mount* _horse = nullptr;
  Handle<SceneEntity> _horseBody;  // none once the horse is gone
  Subscription _horseLeaves;
  Vector3 _lastSentPosition{0};
  float _lastSentYaw = 0;
};
