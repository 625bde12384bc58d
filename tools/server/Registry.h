// All that the server keeps: players with their wallets, rooms with their changes and votes, reports of abuse. It is
// read into the memory at the start, and each change follows to the disk. Device ids and passwords are kept as salted
// digests only.
//
// Devices and reports cost a stranger nothing, so there is an end to each. Of the guests, who own neither a wallet nor
// a room, it remembers those who are connected, and those who were here last.
//
// Only on the rooms' thread, see RoomServer.
#pragma once

#include <atomic>
#include <filesystem>
#include <list>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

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

  static constexpr size_t kMaxGuests = 10'000, kMaxVotes = 10'000, kMaxAbuseReports = 10'000;
  static constexpr size_t kMaxWalletBytes = 256 << 20;  // together

  void WhenOnDisk(std::function<void()> confirm) { _ledger.WhenOnDisk(std::move(confirm)); }  // on another thread
  void WhenTried(std::function<void()> confirm) { _ledger.WhenTried(std::move(confirm)); }    // there too
  bool IsBehind() { return _ledger.IsBehind(); }  // more is written than the disk can take

  // The player's id: positive, and the same for ever. An unknown device gets a new one, which is nobody else's once it
  // is on the disk.
  int32_t PlayerOf(std::string_view deviceId);
  // Who is connected keeps his id: a room that he opens is to be his when he comes back.
  void SetConnected(int32_t playerId, bool isConnected);
  bool IsOnDisk(int32_t playerId) const { return playerId <= _lastPlayerOnDisk; }
  std::string WalletOf(int32_t playerId) const;
  // False when there is no place for it.
  bool SetWallet(int32_t playerId, const std::string& wallet);

  const std::map<int32_t, Room>& Rooms() const { return _rooms; }
  Room* FindRoom(int32_t id);
  Room* FindRoom(std::string_view name);
  Room& AddRoom(const RoomRequest& request, int32_t ownerId);
  void DropRoom(const Room& room);  // one without a world
  void KeepRoom(Room& room);        // its world was uploaded: from now on it is listed and stored

  // Of rooms that are kept.
  void CountEntrance(Room& room);
  void Vote(Room& room, int32_t playerId, int vote);
  const ChangeList::Change& SetBlock(Room& room, const BlockInfo& block, int32_t playerId);
  void ReportAbuse(const Room& room, int32_t playerId, const AbuseReport& report);

 private:
  struct Guest {
    int32_t id = 0;
    std::string device;
    bool isConnected = false;
  };

  void Load();
  void AddGuest(int32_t playerId, const std::string& device);
  void ForgetGuests();
  void MakeOwner(int32_t playerId);

  Database _database;
  std::string _deviceSalt;
  std::map<std::string, int32_t> _players;  // by the digest of the device id
  std::list<Guest> _guests;                 // who was here last is at the end
  std::unordered_map<int32_t, std::list<Guest>::iterator> _guestPlaces;
  std::map<int32_t, std::string> _wallets;  // of all who are no guests
  size_t _walletBytes = 0;
  std::map<int32_t, Room> _rooms;
  int32_t _lastPlayerId = 0, _lastRoomId = 0;
  std::atomic<int32_t> _lastPlayerOnDisk = 0;
  Ledger _ledger{_database};
};
