// What is heard in a world: steps and blows, jumps, pain, doors, the bow and pick-ups. It listens to whoever says what
// happened. One for a game:
//
//   Object().Add<GameSounds>(map, player, hand);
//
// Creatures and TNT have voices of their own.
#pragma once

#include "engine/scene/Component.h"

class HeldItem;
class Map;
class Player;

class GameSounds : public Component {
 public:
  GameSounds(Map& map, Player& player, HeldItem& hand) : _map(map), _player(player), _hand(hand) {}

  void OnCreated() override;

 private:
  void HearBlocks();
  void HearPlayer();

  Map& _map;
  Player& _player;
  HeldItem& _hand;
};
