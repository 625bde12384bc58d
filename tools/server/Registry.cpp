#include "server/Registry.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include "engine/Errors.h"

namespace {

// A change that replaces another gets a new rowid: the rowids are the order of change.
constexpr const char* kTables[] = {
    "CREATE TABLE IF NOT EXISTS server (id INTEGER PRIMARY KEY, device_salt TEXT)",
    "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, device TEXT, wallet TEXT)",
    ("CREATE TABLE IF NOT EXISTS rooms (id INTEGER PRIMARY KEY, name TEXT, salt TEXT, password TEXT, owner INTEGER, "
     "read_only INTEGER, entrances INTEGER)"),
    "CREATE TABLE IF NOT EXISTS changes (room INTEGER, cell INTEGER, type INTEGER, data INTEGER, UNIQUE (room, cell))",
    "CREATE TABLE IF NOT EXISTS votes (room INTEGER, player INTEGER, vote INTEGER, UNIQUE (room, player))",
    "CREATE TABLE IF NOT EXISTS abuse (time TEXT, room INTEGER, reporter INTEGER, reported INTEGER, text TEXT)",
};

std::string Digest(const std::string& salt, std::string_view secret) {
  const std::string salted = salt + std::string(secret);
  std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
  SHA256(reinterpret_cast<const unsigned char*>(salted.data()), salted.size(), digest.data());
  return fmt::format("{:02x}", fmt::join(digest, ""));
}

// An empty one takes some place too.
size_t PlaceFor(const std::string& wallet) {
  return std::max<size_t>(wallet.size(), 1000);
}

void CountVote(Room& room, int32_t playerId, int vote) {
  room.rating += vote - std::exchange(room.votes[playerId], vote);
}

}  // namespace

std::string RandomToken() {
  std::array<unsigned char, 16> bits;
  if (RAND_bytes(bits.data(), int(bits.size())) != 1) throw IoError("The system has no random numbers");
  return fmt::format("{:02x}", fmt::join(bits, ""));
}

bool Room::Admits(std::string_view password) const {
  if (passwordDigest.empty()) return true;
  const std::string digest = Digest(salt, password);
  return digest.size() == passwordDigest.size() &&
         CRYPTO_memcmp(digest.data(), passwordDigest.data(), digest.size()) == 0;
}

Registry::Registry(const std::filesystem::path& file) : _database(file) {
  _database.Run("BEGIN IMMEDIATE");
  for (const char* table : kTables) _database.Run(table);
  _database.Run("INSERT OR IGNORE INTO server VALUES (1, ?)", {RandomToken()});
  _database.Run("COMMIT");
  Load();
  ForgetGuests();
}

void Registry::Load() {
  using Row = Database::Row;
  _database.Run("SELECT device_salt FROM server", {}, [&](const Row& row) { _deviceSalt = row.Text(0); });
  _database.Run("SELECT id, device, wallet FROM players ORDER BY id", {}, [&](const Row& row) {
    _players[row.Text(1)] = _lastPlayerId = int32_t(row.Number(0));
    AddGuest(_lastPlayerId, row.Text(1));
    if (const std::string wallet = row.Text(2); !wallet.empty()) {
      MakeOwner(_lastPlayerId);
      _walletBytes += PlaceFor(wallet) - PlaceFor("");
      _wallets[_lastPlayerId] = wallet;
    }
  });
  _lastPlayerOnDisk = _lastPlayerId;
  _database.Run("SELECT id, name, salt, password, owner, read_only, entrances FROM rooms ORDER BY id", {},
                [&](const Row& row) {
                  _lastRoomId = int32_t(row.Number(0));
                  _rooms[_lastRoomId] = {.id = _lastRoomId,
                                         .name = row.Text(1),
                                         .salt = row.Text(2),
                                         .passwordDigest = row.Text(3),
                                         .ownerId = int32_t(row.Number(4)),
                                         .isReadOnly = row.Number(5) != 0,
                                         .hasWorld = true,
                                         .entrances = int32_t(row.Number(6))};
                  MakeOwner(int32_t(row.Number(4)));
                });
  _database.Run("SELECT room, cell, type, data FROM changes ORDER BY rowid", {}, [&](const Row& row) {
    const BlockInfo block = ChangeList::BlockAt(int32_t(row.Number(1)), uint8_t(row.Number(2)), uint8_t(row.Number(3)));
    if (Room* room = FindRoom(int32_t(row.Number(0)))) room->changes.AddAtRest(block);
  });
  _database.Run("SELECT room, player, vote FROM votes", {}, [&](const Row& row) {
    if (Room* room = FindRoom(int32_t(row.Number(0)))) CountVote(*room, int32_t(row.Number(1)), int(row.Number(2)));
  });
}

// ---- Players ----

int32_t Registry::PlayerOf(std::string_view deviceId) {
  const std::string device = Digest(_deviceSalt, deviceId);
  const auto [player, isNew] = _players.try_emplace(device);
  if (!isNew) {
    const auto guest = _guestPlaces.find(player->second);
    if (guest != _guestPlaces.end()) _guests.splice(_guests.end(), _guests, guest->second);
    return player->second;
  }
  const int32_t id = player->second = ++_lastPlayerId;
  _ledger.Write("INSERT INTO players VALUES (?, ?, '')", {id, device});
  _ledger.WhenOnDisk([this, id] { _lastPlayerOnDisk = id; });
  AddGuest(id, device);
  ForgetGuests();
  return id;
}

void Registry::SetConnected(int32_t playerId, bool isConnected) {
  const auto guest = _guestPlaces.find(playerId);
  if (guest == _guestPlaces.end()) return;
  guest->second->isConnected = isConnected;
  _guests.splice(_guests.end(), _guests, guest->second);
}

void Registry::AddGuest(int32_t playerId, const std::string& device) {
  _guestPlaces[playerId] = _guests.insert(_guests.end(), {playerId, device});
}

void Registry::ForgetGuests() {
  for (auto guest = _guests.begin(); _guests.size() > kMaxGuests && guest != _guests.end();) {
    if (guest->isConnected) {
      ++guest;
      continue;
    }
    _ledger.Write("DELETE FROM players WHERE id = ?", {guest->id});
    _players.erase(guest->device);
    _guestPlaces.erase(guest->id);
    guest = _guests.erase(guest);
  }
}

void Registry::MakeOwner(int32_t playerId) {
  const auto guest = _guestPlaces.find(playerId);
  if (guest == _guestPlaces.end()) return;
  _guests.erase(guest->second);
  _guestPlaces.erase(guest);
  _walletBytes += PlaceFor(_wallets[playerId]);
}

std::string Registry::WalletOf(int32_t playerId) const {
  const auto wallet = _wallets.find(playerId);
  return wallet == _wallets.end() ? "" : wallet->second;
}

bool Registry::SetWallet(int32_t playerId, const std::string& wallet) {
  const size_t more = PlaceFor(wallet), less = _wallets.contains(playerId) ? PlaceFor(_wallets[playerId]) : 0;
  if (more > less && _walletBytes + more - less > kMaxWalletBytes) return false;
  MakeOwner(playerId);
  const auto kept = _wallets.find(playerId);
  if (kept == _wallets.end()) return false;  // a guest who was forgotten
  _walletBytes += PlaceFor(wallet) - PlaceFor(kept->second);
  kept->second = wallet;
  _ledger.Write("UPDATE players SET wallet = ? WHERE id = ?", {wallet, playerId});
  return true;
}

// ---- Rooms ----

Room* Registry::FindRoom(int32_t id) {
  const auto room = _rooms.find(id);
  return room == _rooms.end() ? nullptr : &room->second;
}

Room* Registry::FindRoom(std::string_view name) {
  for (auto& [id, room] : _rooms) {
    if (room.name == name) return &room;
  }
  return nullptr;
}

Room& Registry::AddRoom(const RoomRequest& request, int32_t ownerId) {
  const int32_t id = ++_lastRoomId;
  Room& room = _rooms[id] = {
      .id = id, .name = request.name, .salt = RandomToken(), .ownerId = ownerId, .isReadOnly = request.isReadOnly};
  if (!request.password.empty()) room.passwordDigest = Digest(room.salt, request.password);
  return room;
}

void Registry::DropRoom(const Room& room) {
  _rooms.erase(int32_t(room.id));
}

void Registry::KeepRoom(Room& room) {
  room.hasWorld = true;
  MakeOwner(room.ownerId);
  _ledger.Write("INSERT INTO rooms VALUES (?, ?, ?, ?, ?, ?, 0)",
                {room.id, room.name, room.salt, room.passwordDigest, room.ownerId, int64_t(room.isReadOnly)});
}

void Registry::CountEntrance(Room& room) {
  if (room.entrances < INT32_MAX) room.entrances++;
  _ledger.Write("UPDATE rooms SET entrances = ? WHERE id = ?", {room.entrances, room.id});
}

void Registry::Vote(Room& room, int32_t playerId, int vote) {
  if (room.votes.size() >= kMaxVotes && !room.votes.contains(playerId)) return;
  CountVote(room, playerId, vote);
  _ledger.Write("INSERT OR REPLACE INTO votes VALUES (?, ?, ?)", {room.id, playerId, vote});
}

const ChangeList::Change& Registry::SetBlock(Room& room, const BlockInfo& block, int32_t playerId) {
  _ledger.Write("INSERT OR REPLACE INTO changes VALUES (?, ?, ?, ?)",
                {room.id, ChangeList::CellOf(block), int64_t(block.blockType), int64_t(block.blockData)});
  return room.changes.Add(block, playerId);
}

void Registry::ReportAbuse(const Room& room, int32_t playerId, const AbuseReport& report) {
  _ledger.Write("INSERT INTO abuse VALUES (datetime('now'), ?, ?, ?, ?)",
                {room.id, playerId, report.enemyId, report.text});
  _ledger.Write("DELETE FROM abuse WHERE rowid <= (SELECT max(rowid) FROM abuse) - ?", {int64_t(kMaxAbuseReports)});
}
