// Keeps the map and the room the same: sends what the player changes, and applies what the others have changed.
//
// In a read-only room a guest's changes, such as an opened door, are not sent. Received changes are dropped when they
// lie outside the map's limits or name no block; all others can be applied, since a room's land is loaded whole.
// docs/rooms.md follows a block all the way.
#pragma once

#include <span>

#include "engine/Event.h"
#include "net/wire/Records.h"

struct BlockChange;
class Map;
class Multiplayer;

class SharedBlocks {
 public:
  SharedBlocks(Map& map, Multiplayer& session);
  SharedBlocks(const SharedBlocks&) = delete;

 private:
  void Send(const BlockChange& change);
  void Apply(std::span<const BlockInfo> changes);

  Map& _map;
  Multiplayer& _session;
  Subscription _setBlock, _modifiedBlock, _modifiedBlocks;
};
