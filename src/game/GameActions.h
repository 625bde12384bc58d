// What touches, buttons and keys do in the world: hit, use, dig, build, eat, shoot, walk, fly, ride. It listens to the
// player's input; buttons on the screen and keys call the same operations.
//
//   auto& actions = game.Add<GameActions>(map, player, input, hand, cursor);
//   actions.Move({0, 1});                     // ahead
#pragma once

#include <optional>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "world/items/ItemStack.h"

struct Aim;
class Block;
class BlockCursor;
class HeldItem;
class Map;
class Mount;
class Player;
class PlayerInput;
class SceneEntity;

class GameActions : public Component {
 public:
  GameActions(Map& map, Player& player, PlayerInput& input, HeldItem& hand, BlockCursor& cursor);

  // ---- Buttons and keys ----
  void Move(Vector2 way);      // x to the right, y ahead, -1 to 1
  void Jump(bool isPressed);   // or rise, while flying
  void Sneak(bool isPressed);  // or sink; gets off a horse
  void Fly(bool flies);        // in creative games only
  void FlyBtnOnClick();

  bool IsReadOnly = false;  // a guest of such a room opens doors and strikes creatures, and nothing more
  bool IsPadInUse = false;  // no block is highlighted meanwhile

  void OnCreated() override;

 private:
  // ---- Taps ----
  void Build(const Ray& ray);
  void ActOnTarget();
  SceneEntity* FindTarget(const Ray& ray) const;
  bool IsTargetInFront(const Aim& aim) const;
  bool PerformActionOnBlock(Vector3i position);  // opens a door, lights TNT; whether anything happened
  void StartRiding(Mount& horse);

  // ---- Resting fingers ----
  void StartDigging(const Ray& ray);
  void Dig(const Ray& ray);
  void DigBlock(const Block& block, Vector3i position, float light);
  void StopDigging(const Ray* ray);
  void Select(const Ray& ray);
  void DrawBow();
  void ShootBow(const Ray& ray);
  void LaunchProjectile(const Ray& ray, float strength);  // the first arrow that the player carries

  bool IsEating() const;  // what is in the hand, instead of digging
  bool Holds(int itemId) const;
  bool IsCarried() const;  // by a horse that goes where it likes

  Map& _map;
  Player& _player;
  PlayerInput& _input;
  HeldItem& _hand;
  BlockCursor& _cursor;
  Handle<SceneEntity> _target;                  // of the last tap
  std::optional<Vector3i> _digStartedPosition;  // only this block breaks
};
