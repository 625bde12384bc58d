// Everything that game and room server say to each other is an event. docs/rooms.md has the whole protocol.
#pragma once

#include <cstdint>
#include <string_view>

// C_ comes from the client, S_ from the server, SB_ from the server to a whole room.
enum class GameEvent : uint8_t {
  C_LOGIN_REQ = 1,
  S_LOGIN_RESP = 2,
  C_CHAT_MSG = 10,
  SB_CHAT_MSG = 11,
  C_MOVE_REQ = 12,  // never sent
  C_CREATE_ROOM_REQ = 14,
  S_CREATE_ROOM_RESP = 15,
  C_JOIN_ROOM_REQ = 18,
  S_JOIN_ROOM_RESP = 19,
  C_CHECK_VERSION_REQ = 21,
  S_CHECK_VERSION_RESP = 22,
  C_ROOM_LIST_REQ = 24,
  S_ROOM_LIST_RESP = 25,
  C_SET_BLOCK_TYPE_REQ = 27,
  S_SET_BLOCK_TYPE_RESP = 28,
  S_SET_BLOCK_TYPE = 29,
  C_PLAYER_MOVE_REQ = 30,
  S_PLAYER_MOVE_RESP = 31,
  S_PLAYER_MOVE = 32,
  S_PLAYER_DISCONNECTED = 33,
  C_PLAYER_ACTION_REQ = 34,
  S_PLAYER_ACTION_RESP = 35,
  S_PLAYER_ACTION = 36,
  C_PLAYER_GRAPHICS_INITED_REQ = 37,
  S_PLAYER_GRAPHICS_INITED_RESP = 38,
  S_MODIFIED_BLOCKS = 40,
  S_PLAYERS_INFO = 45,
  SB_PLAYER_JOINED_ROOM = 46,
  C_PING_REQ = 47,
  S_PING_RESP = 48,
  C_LIKE_WORLD_REQ = 49,
  C_DISLIKE_WORLD_REQ = 50,
  C_ROOM_SEARCH_REQ = 51,
  C_REPORT_ABUSE_REQ = 52,
  S_POPUP_MESSAGE = 54,
  C_UPDATE_PROFILE_REQ = 55,
  S_UPDATE_PROFILE_RES = 56,
  SB_PLAYER_UPDATED = 57,
  C_SAVE_PURCHASES_REQ = 58,
  S_SAVE_PURCHASES_RES = 59,
  C_LOAD_PURCHASES_REQ = 60,
  S_LOAD_PURCHASES_RES = 61,
};

// Each group belongs to the answer to one request, so numbers repeat.
namespace GameError {
inline constexpr int8_t ERROR_VERSION_UPDATE_AVAILABLE = -1;
inline constexpr int8_t ERROR_VERSION_UPDATE_REQUIRED = -2;

inline constexpr int8_t ERROR_LOGIN_IP_BLACKLISTED = -3;
inline constexpr int8_t ERROR_LOGIN_DEVICE_ID_BLACKLISTED = -4;
inline constexpr int8_t ERROR_LOGIN_BAD_WORD = -5;
inline constexpr int8_t ERROR_LOGIN_TOO_LONG = -6;
inline constexpr int8_t ERROR_LOGIN_NAME_FORBIDDEN = -7;
inline constexpr int8_t ERROR_LOGIN_NULL_PLAYER_NAME = -8;
inline constexpr int8_t ErrorLoginConnection = -100;  // never on the wire: the game could not connect

inline constexpr int8_t ERROR_JOIN_ROOM_DOESNT_EXIST = -1;
inline constexpr int8_t ERROR_JOIN_ROOM_FAILED = -2;
inline constexpr int8_t ERROR_JOIN_ROOM_WRONG_PASSWORD = -3;

inline constexpr int8_t ERROR_CREATE_ROOM_NAME_EXISTS = -3;
inline constexpr int8_t ERROR_CREATE_ROOM_FAILED = -5;
inline constexpr int8_t ERROR_CREATE_ROOM_BAD_WORD = -6;
inline constexpr int8_t ERROR_CREATE_ROOM_TOO_LONG = -7;
inline constexpr int8_t ERROR_CREATE_ROOM_NAME_FORBIDDEN = -8;

inline constexpr int8_t ERROR_SET_BLOCK_TYPE_FAILED = -1;
}  // namespace GameError

// Empty for numbers that are no event.
std::string_view NameOf(GameEvent type);
// The game drops all others.
bool IsReadByGame(GameEvent type);
// Whether sending it shows that the player is there. Only then is a lost connection worth making again.
bool ShowsThatPlayerIsThere(GameEvent type);
