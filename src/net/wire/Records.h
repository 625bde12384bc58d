// What the room server tells of players, blocks and rooms. `Fields` is a record's layout on the wire, for reading and
// writing, in the game and in the server.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/maths/Vector3i.h"
#include "engine/Maths.h"

// ---- Players ----

// A pose. In a move `at` is the player's position and `eye` the direction of view.
struct MultiplayerCamera {
  int32_t playerId = 0;
  Vector3 at{0}, eye{0};

  bool IsFinite() const;
  // A sender puts (0.5 - x, y + 1.6, z + 0.5) into `at`. This gives x and z back; y stays 1.6 higher. All cameras
  // that Multiplayer hands out have been through it.
  MultiplayerCamera InScene() const { return {playerId, {0.5f - at.x, at.y, at.z - 0.5f}, eye}; }

  static void Fields(auto& wire, auto& camera) {
    Vector3 unused{0};
    wire(camera.playerId, camera.at, camera.eye, unused);
  }
};

struct PlayerInfo {
  int32_t id = 0;
  std::string name;
  int16_t skinId = 0;
  MultiplayerCamera camera;

  static void Fields(auto& wire, auto& player) { wire(player.id, player.name, player.skinId, player.camera); }
};

enum class ActionType : uint8_t { Click = 1, HoldStart = 2, HoldFinish = 3 };

struct PlayerAction {
  int32_t playerId = 0;
  ActionType action{};  // a peer may send any number

  static void Fields(auto& wire, auto& action) { wire(action.playerId, action.action); }
};

// ---- Blocks ----

// One changed cell.
struct BlockInfo {
  static constexpr int kChunksAcross = 32, kBlocksPerChunk = 16, kHeight = 128;

  int16_t x = 0, y = 0, z = 0;  // x and z within the chunk
  int16_t chunkX = 0, chunkZ = 0;
  uint8_t blockType = 0, blockData = 0;

  // From a position in the map, and back.
  static BlockInfo At(Vector3i position, uint8_t blockType, uint8_t blockData);
  Vector3i Position() const { return {chunkX * kBlocksPerChunk + x, y, chunkZ * kBlocksPerChunk + z}; }

  // Whether a room has that cell. Whether there is such a block, only the world knows.
  bool IsInRoom() const;
  bool operator==(const BlockInfo&) const = default;

  static void Fields(auto& wire, auto& block) {
    wire(block.x, block.y, block.z, block.chunkX, block.chunkZ, block.blockType, block.blockData);
  }
};

struct ModifiedBlockPack {
  int32_t curPacket = 0, packetCount = 0;
  std::vector<BlockInfo> blocks;

  static void Fields(auto& wire, auto& pack) { wire(pack.curPacket, pack.packetCount, pack.blocks); }
};

// ---- Rooms ----

enum class RoomType : uint8_t { RoomsSearch = 0, RoomsByPlayerNumber = 1, RoomsByRating = 3, RoomsReadOnly = 4 };

// One room of a list. Rooms are the same, and ordered, by their names.
struct RoomPack {
  int32_t id = 0;
  std::string name;
  bool hasPassword = false;
  int16_t userCount = 0, maxUserCount = 0;
  int32_t entrancesNumber = 0, rating = 0;
  bool isReadOnly = false;
  std::string password;  // what the player typed; in no list

  bool operator==(const RoomPack& other) const { return name == other.name; }
  bool operator<(const RoomPack& other) const { return name < other.name; }

  static void Fields(auto& wire, auto& room) {
    wire(room.id, room.name, room.hasPassword, room.userCount, room.maxUserCount, room.entrancesNumber, room.rating,
         room.isReadOnly);
  }
};

// For sorting: whether `a` comes first. The most come first; among equals the names decide, whatever their case.
bool RoomComparatorByEntranceCount(const RoomPack& a, const RoomPack& b);
bool RoomComparatorByUsers(const RoomPack& a, const RoomPack& b);
bool RoomComparatorByRaiting(const RoomPack& a, const RoomPack& b);
// The earlier the key stands in the name the better, and names without it before all.
struct RoomComparatorByName {
  std::string key;
  bool operator()(const RoomPack& a, const RoomPack& b) const;
};

struct RoomsPacket {
  static constexpr size_t kPageSize = 50;  // a list of exactly so many goes on

  int32_t curPacket = 0, packetCount = 0;
  int16_t initRoomlistSize = 0;  // of the whole list
  RoomType sortType{};
  std::vector<RoomPack> rooms;

  static void Fields(auto& wire, auto& packet) {
    wire(packet.curPacket, packet.packetCount, packet.initRoomlistSize, packet.sortType, packet.rooms);
  }
};
