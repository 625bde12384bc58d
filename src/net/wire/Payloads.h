// The payloads of several fields that only session and server see. Those that the game sees too are in Records.h.
#pragma once

#include <cstdint>
#include <string>

#include "net/wire/Records.h"

// ---- From the client ----

struct VersionRequest {
  std::string marketName;
  int32_t buildNumber = 0;

  // The same line serves both ways: BEBinaryWriter passes a const record, BEBinaryParser one to be
  // filled. Its order is the order on the wire, so "ab" and 7 become 00 02 61 62 00 00 00 07, and
  // swapping two names here would break the talk with the peer.
  static void Fields(auto& wire, auto& it) { wire(it.marketName, it.buildNumber); }
};

struct Profile {
  std::string name;
  int16_t skin = 0;

  static void Fields(auto& wire, auto& it) { wire(it.name, it.skin); }
};

struct LoginRequest {
  Profile profile;
  std::string clientVersion, deviceId, deviceName, osVersion, androidApiLevel, marketName;

  static void Fields(auto& wire, auto& it) {
    // The profile has no length or mark of its own: its name and skin simply come first, ahead of
    // clientVersion.
    wire(it.profile, it.clientVersion, it.deviceId, it.deviceName, it.osVersion, it.androidApiLevel, it.marketName);
  }
};

struct RoomlistRequest {
  RoomType type{};
  int32_t fromIndex = 0;

  static void Fields(auto& wire, auto& it) { wire(it.type, it.fromIndex); }
};

struct RoomSearchRequest {
  std::string searchString;
  int32_t fromIndex = 0;

  static void Fields(auto& wire, auto& it) { wire(it.searchString, it.fromIndex); }
};

// To create a room or to join one.
struct RoomRequest {
  std::string name, password;
  bool isReadOnly = false;

  // The read-only byte is written for joining too, as both requests share this layout.
  static void Fields(auto& wire, auto& it) { wire(it.name, it.password, it.isReadOnly); }
};

struct BlockRequest {
  BlockInfo block;
  uint8_t prevBlockType = 0, prevBlockData = 0;

  static void Fields(auto& wire, auto& it) { wire(it.block, it.prevBlockType, it.prevBlockData); }
};

struct AbuseReport {
  int32_t enemyId = 0;
  std::string text;

  static void Fields(auto& wire, auto& it) { wire(it.enemyId, it.text); }
};

// ---- From the server ----

struct LoginResponse {
  int32_t loginId = 0;
  std::string playerName;
  // Named in Fields because the byte has its place in the payload.
  uint8_t unused = 0;

  static void Fields(auto& wire, auto& it) { wire(it.loginId, it.playerName, it.unused); }
};

struct LoginRefusal {
  int64_t bannedMilliseconds = 0;
  // 0 means that text holds the words; 1 to 4 choose a reason in ServerTexts.
  uint8_t reason = 0;
  std::string text;

  static void Fields(auto& wire, auto& it) { wire(it.bannedMilliseconds, it.reason, it.text); }
};

struct RoomResponse {
  bool isOwner = false, isReadOnly = false;

  static void Fields(auto& wire, auto& it) { wire(it.isOwner, it.isReadOnly); }
};

struct PlayerUpdate {
  int32_t id = 0;
  Profile profile;

  static void Fields(auto& wire, auto& it) { wire(it.id, it.profile); }
};

struct ChatLine {
  // One byte on the wire, numbered from 0 in this order, so a new kind belongs at the end. A
  // missing kind reads as Player.
  enum class Kind : uint8_t { Player, Joined, Warned, Left, NoPermission };
  Kind kind{};
  std::string name;
  std::string text;  // of a player: "name> words"

  static void Fields(auto& wire, auto& it) { wire(it.kind, it.name, it.text); }
};

struct Popup {
  enum class Kind : uint8_t { Text, ReadOnly, Reported, Removed, WillBeBanned, TooManyReports, ReportTooLong };
  Kind kind{};
  // Crosses with each kind, but ServerTexts uses it only for Removed and WillBeBanned.
  int64_t milliseconds = 0;
  std::string argument, text;

  static void Fields(auto& wire, auto& it) { wire(it.kind, it.milliseconds, it.argument, it.text); }
};
