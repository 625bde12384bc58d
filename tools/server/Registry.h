// All that the server keeps: players with their wallets, rooms with their changes and votes, reports of abuse. It is
// read into the memory at the start, and each change follows to the disk. Device ids and passwords are kept as salted
// digests only.
//
// Only on the rooms' thread, see RoomServer.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "net/wire/Payloads.h"
#include "server/ChangeList.h"
#include "server/Ledger.h"

struct Visitor;

struct Room {
  int32_t id = 0;
  std::string name;
  std::string salt, passwordDigest;  // the digest is empty without a password
  int32_t ownerId = 0;
  bool isReadOnly = false;
  bool hasWorld = false;  // until then it is neither listed nor kept
  int32_t entrances = 0, rating = 0;
  std::map<int32_t, int> votes;  // by player: 1 or -1
  ChangeList changes;
  std::vector<Visitor*> members;

  bool Admits(std::string_view password) const;
};

// 128 random bits in hexadecimal.
std::string RandomToken();

class Registry {
 public:
  explicit Registry(const std::filesystem::path& file);

  void WhenOnDisk(std::function<void()> confirm) { _ledger.WhenOnDisk(std::move(confirm)); }  // on another thread

  // The player's id: positive, and the same for ever. An unknown device gets a new one.
  int32_t PlayerOf(std::string_view deviceId);
  const std::string& WalletOf(int32_t playerId) { return _wallets[playerId]; }
  void SetWallet(int32_t playerId, const std::string& wallet);

  const std::map<int32_t, Room>& Rooms() const { return _rooms; }
  Room* FindRoom(int32_t id);
  Room* FindRoom(std::string_view name);
  Room& AddRoom(const RoomRequest& request, int32_t ownerId);
  void DropRoom(const Room& room);  // one without a world
  void KeepRoom(Room& room);        // its world was uploaded: from now on it is listed and stored

  // Of rooms that are kept.
  void CountEntrance(Room& room);
  void Vote(Room& room, int32_t playerId, int vote);
  const ChangeList::Change& SetBlock(Room& room, const BlockInfo& block, int32_t playerId, int64_t time);
  void ReportAbuse(const Room& room, int32_t playerId, const AbuseReport& report);

 private:
  void Load();

  Database _database;
  std::string _deviceSalt;
  std::map<std::string, int32_t> _players;  // by the digest of the device id
  std::map<int32_t, std::string> _wallets;
  std::map<int32_t, Room> _rooms;
  int32_t _lastPlayerId = 0, _lastRoomId = 0;
  Ledger _ledger{_database};
};
