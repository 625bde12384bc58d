// What is heard in a world: steps and blows, blocks that are set down or break, doors, the bow, meals, falls, and
// music. It listens to whoever says what happened. One for a game:
//
//   Object().Add<GameSounds>(map, player, hand);
//
// Creatures and charges have voices of their own.
#pragma once

#include <optional>

#include "engine/scene/Component.h"

class HeldItem;
class Map;
class Player;

class GameSounds : public Component {
 public:
  GameSounds(Map& map, Player& player, HeldItem& hand) : _map(map), _player(player), _hand(hand) {}

  void OnCreated() override;
  void OnFrame() override;

 private:
  void HearBlocks();
  void HearPlayer();
  void HearFall();
  void HearMusic();

  Map& _map;
  Player& _player;
  HeldItem& _hand;

  // As of the last frame.
  bool _isInWater = false;
  float _fallDistance = 0;
  std::optional<bool> _isSoundOn;
};
