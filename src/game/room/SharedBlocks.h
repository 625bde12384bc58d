// Keeps the map and the room the same: sends what the player changes, and applies what the others have changed.
//
// What a guest changes in a read-only room, such as a door that he opens, stays with him. Received changes are dropped
// when they lie outside the map's limits or name no block; all others have a place, since a room's land is loaded
// whole.
#pragma once

#include <span>

#include "engine/Event.h"
#include "net/wire/Records.h"

class Map;
class Multiplayer;

class SharedBlocks {
 public:
  SharedBlocks(Map& map, Multiplayer& session);
  SharedBlocks(const SharedBlocks&) = delete;

 private:
  void Apply(std::span<const BlockInfo> changes);

  Map& _map;
  Subscription _own, _one, _many;
};
