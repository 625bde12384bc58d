// One connection to the room server, and who is at its other end.
#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>

#include "net/wire/Frame.h"
#include "net/wire/Records.h"

struct Room;

struct Visitor : std::enable_shared_from_this<Visitor> {
  virtual ~Visitor() = default;

  // Neither waits, nor calls the lobby back before it returns.
  virtual void Write(std::span<const std::byte> frame) = 0;
  virtual void Close() = 0;
  virtual size_t Unread() const { return 0; }  // bytes that it has not taken yet

  std::string address;
  int64_t heardTime = 0;         // of its last frame; before the login, of its arrival
  PlayerInfo player;             // the id is 0 before the login
  bool isOfferedUpdate = false;  // the player has to choose before the login

  // While the player is in a room.
  Room* room = nullptr;
  bool isLoading = false;  // until the game has loaded the world; it gets no block changes meanwhile
  std::string uploadToken;
  std::set<const void*> refusalsShown;  // each reason to refuse a block gets one pop-up
};
